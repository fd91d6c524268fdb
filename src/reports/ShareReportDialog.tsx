/*
 * Puts a report's poster as the child into the picture-sharing dialog, which gets the function
 * that draws it, the texts, the file name and the close callback.
 */
import { elementPicture } from '../media/elementPicture'
import { SharePictureDialog } from '../media/sharing/SharePictureDialog'
import type { AnalysisReport } from './analysisReport'
import { ReportPoster } from './ReportPoster'

export const ShareReportDialog = ({ report, onClose }: { report: AnalysisReport; onClose: () => void }) => (
  <SharePictureDialog
    title="分享报告"
    waiting="正在生成分享图..."
    failed="生成图片失败，请稍后重试"
    save="保存到相册"
    fileName="analysis_report"
    draw={elementPicture}
    close={onClose}
  >
    <ReportPoster report={report} />
  </SharePictureDialog>
)
