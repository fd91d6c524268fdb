import { CloudAlert, Fish } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { waitingPhotoOf } from '../../media/picture'
import { uploadProgress } from '../../media/uploads/uploadProgress'
import styles from './PhotoOnItsWay.module.css'
import type { QuickCatchRecordModel } from './QuickCatchRecordModel'
import type { QuickCatch } from './quickCatch'

/** In place of the card until the server has looked at the photo. */
export const PhotoOnItsWay = observer(
  ({ card, model }: { card: QuickCatch; model: QuickCatchRecordModel }) => {
    if (card.failure) {
      return (
        <div className={styles.bubble} role="alert">
          <button type="button" className={styles.again} onClick={() => model.tryAgain(card)}>
            <CloudAlert />
            <strong>保存失败</strong>
            {card.failure !== '保存失败' && <span className={styles.note}>{card.failure}</span>}
            <span className={styles.link}>点按重试</span>
          </button>
          <button type="button" className={styles.cancel} onClick={() => model.cancel(card)}>
            取消
          </button>
        </div>
      )
    }
    const sent = uploadProgress.textOf(waitingPhotoOf(card.localImg) ?? '')
    return (
      <div className={styles.bubble} role="status">
        <span className={styles.spinner}>
          <Fish />
        </span>
        <strong>AI智能分析中</strong>
        {!card.id && <span className={styles.note}>照片{sent ?? '等待上传'}</span>}
      </div>
    )
  },
)
