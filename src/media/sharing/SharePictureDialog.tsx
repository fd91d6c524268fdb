import { CenterPopup } from 'antd-mobile'
import { CircleAlert, X } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useState } from 'react'
import { usePageLife } from '../../common/PageLife'
import { enter } from '../../common/popups/enter'
import { useBackKey } from '../../common/popups/useBackKey'
import { usePictureAddress } from '../picture'
import styles from './SharePictureDialog.module.css'
import { type DrawnPicture, SharePictureModel } from './SharePictureModel'

interface SharePictureDialogProps extends Omit<DrawnPicture, 'draw'> {
  title: string
  waiting: string
  save: string
  /** Made so small that all of it shows at once; else it is as wide as the dialog and scrolls. */
  whole?: boolean
  /** Gets the element that holds the children. */
  draw: (drawing: HTMLElement) => Promise<Blob>
  /** The picture is made of these, out of sight. */
  children: ReactNode
}

/** Makes a picture, shows it, and lets the user save it or send it to a chat. */
export function SharePictureDialog({ title, children, ...picture }: SharePictureDialogProps) {
  const [drawing, setDrawing] = useState<HTMLElement | null>(null)
  const { close } = picture
  useBackKey(true, () => close())
  useEffect(() => (drawing ? enter(drawing.closest<HTMLElement>('[role=dialog]')!) : undefined), [drawing])
  return (
    <CenterPopup
      visible
      role="dialog"
      aria-label={title}
      onMaskClick={() => close()}
      className={styles.popup}
      bodyClassName={styles.frame}
    >
      <header className={styles.header}>
        <h2>{title}</h2>
        <button type="button" aria-label="关闭" onClick={() => close()}>
          <X />
        </button>
      </header>
      {drawing && <SharedPicture drawing={drawing} {...picture} />}
      {/* Not `inert`, or a map in it would not be drawn. */}
      <div className={styles.outOfSight} ref={setDrawing} aria-hidden>
        {children}
      </div>
    </CenterPopup>
  )
}

type SharedPictureProps = Omit<SharePictureDialogProps, 'title' | 'children'> & { drawing: HTMLElement }

const SharedPicture = observer(({ drawing, draw, waiting, save, whole, ...picture }: SharedPictureProps) => {
  const life = usePageLife()
  const [model] = useState(() => new SharePictureModel(life, { ...picture, draw: () => draw(drawing) }))
  const { status, value, message } = model.picture
  if (status === 'loading') {
    return (
      <div className={styles.waiting} role="status">
        <span className={styles.spinner} />
        {waiting}
      </div>
    )
  }
  if (!value) {
    return (
      <div className={styles.failed} role="alert">
        <CircleAlert />
        {message}
        <button type="button" onClick={() => model.picture.reload()}>
          重试
        </button>
      </div>
    )
  }
  return (
    <>
      <div className={`${styles.preview} ${whole ? styles.whole : ''}`}>
        <Preview picture={value} />
      </div>
      <div className={styles.actions}>
        <button type="button" className={styles.save} onClick={model.save}>
          {save}
        </button>
        <button type="button" className={styles.send} onClick={model.shareToWeChat}>
          分享到微信
        </button>
      </div>
    </>
  )
})

const Preview = ({ picture }: { picture: Blob }) => <img src={usePictureAddress(picture)} alt="分享图预览" />
