import { CenterPopup } from 'antd-mobile'
import { CircleAlert, X } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { elementPicture } from '../media/elementPicture'
import { usePageLife } from '../navigation/PageLife'
import { holdBackKey } from '../platform/backKey'
import type { AnalysisReport } from './analysisReport'
import { ReportPoster } from './ReportPoster'
import styles from './ShareReportDialog.module.css'
import { ShareReportModel } from './ShareReportModel'

export function ShareReportDialog({ report, onClose }: { report: AnalysisReport; onClose: () => void }) {
  const [poster, setPoster] = useState<HTMLElement | null>(null)
  useEffect(() => holdBackKey(onClose), [onClose])
  return (
    <CenterPopup visible onMaskClick={onClose} className={styles.popup} bodyClassName={styles.frame}>
      <header className={styles.header}>
        <h2>分享报告</h2>
        <button type="button" aria-label="关闭" onClick={onClose}>
          <X />
        </button>
      </header>
      {poster && <SharedPicture poster={poster} onClose={onClose} />}
      <div className={styles.outOfSight} ref={setPoster} inert>
        <ReportPoster report={report} />
      </div>
    </CenterPopup>
  )
}

const SharedPicture = observer(({ poster, onClose }: { poster: HTMLElement; onClose: () => void }) => {
  const life = usePageLife()
  const [model] = useState(() => new ShareReportModel(life, () => elementPicture(poster), onClose))
  const { status, value, message } = model.picture
  if (status === 'loading') {
    return (
      <div className={styles.waiting} role="status">
        <span className={styles.spinner} />
        正在生成分享图...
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
      <div className={styles.preview}>
        <Preview picture={value} />
      </div>
      <div className={styles.actions}>
        <button type="button" className={styles.save} onClick={model.save}>
          保存到相册
        </button>
        <button type="button" className={styles.send} onClick={model.shareToWeChat}>
          分享到微信
        </button>
      </div>
    </>
  )
})

function Preview({ picture }: { picture: Blob }) {
  const [address, setAddress] = useState<string>()
  useEffect(() => {
    const created = URL.createObjectURL(picture)
    setAddress(created)
    return () => URL.revokeObjectURL(created)
  }, [picture])
  return <img src={address} alt="分享图预览" />
}
