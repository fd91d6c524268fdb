/*
 * Shows the photo just taken with its movable stamp, and lets the user take it again or save it.
 * The image itself gives the model the photo's size when it loads; only then can the stamp be laid
 * out and saving be allowed. While saving runs, both buttons are disabled and a mask shows that
 * work is going on.
 */
import { observer } from 'mobx-react-lite'
import { usePageModel } from '../../common/PageLife'
import type { StampedPhoto } from './unsavedShot'
import { WatermarkCard } from './WatermarkCard'
import { WatermarkPreviewModel } from './WatermarkPreviewModel'
import styles from './WatermarkPreviewPage.module.css'

/** Closes with true when the photo was saved. */
export const WatermarkPreviewPage = observer((props: StampedPhoto) => {
  const model = usePageModel(life => new WatermarkPreviewModel(life, props))
  const { size, stamp, saving } = model
  // The frame takes the photo's proportions, 0.75 for 3000 by 4000, and assumes the same until the
  // size is known.
  return (
    <div className={styles.page}>
      <div className={styles.stage}>
        <div
          className={styles.photo}
          style={{ '--proportions': size ? size.width / size.height : 0.75 } as object}
        >
          <img
            src={model.address}
            alt="刚拍的照片"
            draggable={false}
            onLoad={({ currentTarget: { naturalWidth: width, naturalHeight: height } }) =>
              model.setSize({ width, height })
            }
            onError={model.refuse}
          />
          {stamp && <WatermarkCard stamp={stamp} onDragged={model.move} />}
        </div>
      </div>
      <footer className={styles.buttons}>
        <button type="button" disabled={saving.busy} onClick={model.retake}>
          重拍
        </button>
        <button type="button" disabled={!size || saving.busy} onClick={model.save}>
          使用照片
        </button>
      </footer>
      {saving.busy && (
        <div className={styles.mask} role="status" aria-label="正在保存">
          <span className={styles.spinner} />
        </div>
      )}
    </div>
  )
})
