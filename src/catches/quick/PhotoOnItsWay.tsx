/*
 * Shows how far a draft's photo has come: failed, waiting for its upload, or being analysed. The
 * state comes from the draft, its first waiting photo and the upload progress, and as an observer
 * the bubble follows them. Failure is checked first, so it hides any progress.
 */
import { CloudAlert, CloudUpload, Fish } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { uploadProgress } from '../../media/uploads/uploadProgress'
import { photosOf } from '../../media/uploads/waitingPhotos'
import type { CatchDraft } from '../drafts/catchDraft'
import styles from './PhotoOnItsWay.module.css'
import type { QuickCatchRecordModel } from './QuickCatchRecordModel'

/**
 * Also compared with the reason, so that the same words do not appear twice.
 */
const failed = '保存失败'

/** In place of the card until the server has looked at the photo. */
export const PhotoOnItsWay = observer(
  ({ draft, model }: { draft: CatchDraft; model: QuickCatchRecordModel }) => {
    const [photo] = photosOf('catch', draft.id)
    // The draft's own reason goes before the photo's refusal.
    const why = draft.why ?? photo?.refusal
    if (why !== undefined) {
      return (
        <div className={styles.bubble} role="alert">
          <button type="button" className={styles.again} onClick={() => model.tryAgain(draft)}>
            <CloudAlert />
            <strong>{failed}</strong>
            {why !== failed && <span className={styles.note}>{why}</span>}
            <span className={styles.link}>点按重试</span>
          </button>
          <button type="button" className={styles.cancel} onClick={() => model.cancel(draft)}>
            取消
          </button>
        </div>
      )
    }
    const sent = uploadProgress.textOf(photo?.id ?? '')
    // Waiting means that there is neither an address nor any progress. A photo that is going up or
    // is already up falls through to the analysis below, as does a draft without a waiting photo.
    if (photo && !photo.address && sent === undefined) {
      return (
        <div className={styles.bubble} role="status">
          <CloudUpload className={styles.waiting} />
          <strong>照片等待上传</strong>
          <span className={styles.note}>上传后自动识别鱼种</span>
        </div>
      )
    }
    return (
      <div className={styles.bubble} role="status">
        <span className={styles.spinner}>
          <Fish />
        </span>
        <strong>AI智能分析中</strong>
        {sent && <span className={styles.note}>照片{sent}</span>}
      </div>
    )
  },
)
