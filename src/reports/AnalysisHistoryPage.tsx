/*
 * Lists the user's earlier analyses as cards, page by page, and opens the full report when one is
 * tapped. The page owns a single paged list, which both the refresh gesture and the view work on.
 * Each card gets one record and passes it on to the badge, which tells whether the user went
 * fishing.
 */
import { CircleCheck } from 'lucide-react'
import { CardColumn, SoftCard } from '../common/controls/cards'
import { Page } from '../common/controls/Page'
import { formatDay } from '../common/days'
import { dash } from '../common/format'
import { PagedView } from '../common/loading/loadStateViews'
import { PagedList } from '../common/loading/PagedList'
import { usePageModel } from '../common/PageLife'
import { push } from '../navigation/stack'
import styles from './AnalysisHistoryPage.module.css'
import type { AnalysisRecord } from './analysisReport'
import { fetchAnalysisPage, findLastAnalysisPage } from './api'
import { analysisReportPage } from './pages'

export function AnalysisHistoryPage() {
  // Made through `usePageModel` rather than in the render itself, so that drawing the page again
  // doesn't start with an empty list.
  const records = usePageModel(life => new PagedList(life, fetchAnalysisPage, findLastAnalysisPage))
  return (
    <Page title="历史分析记录" onRefresh={() => records.refresh()} bare>
      <CardColumn>
        <PagedView list={records} empty="暂无分析记录" end="没有更多了">
          {record => <RecordCard key={record.id} record={record} />}
        </PagedView>
      </CardColumn>
    </Page>
  )
}

/**
 * A record may lack either of its dates; the dash keeps the label from standing alone.
 */
const dayText = (day?: Date) => (day ? formatDay(day, 'yyyy年MM月dd日') : dash)

/**
 * Only the id travels to the report page, which loads the report itself. An empty address also
 * becomes a dash, because `||` is used here and not `??`.
 */
function RecordCard({ record }: { record: AnalysisRecord }) {
  return (
    <SoftCard className={styles.card} onClick={() => push(analysisReportPage, { id: record.id })}>
      <span className={styles.info}>
        <span className={styles.fact}>
          创建时间:<strong>{dayText(record.createTime)}</strong>
        </span>
        <span className={styles.fact}>
          分析位置:<strong>{record.address || dash}</strong>
        </span>
        <span className={styles.fact}>
          目标日期:<strong>{dayText(record.date)}</strong>
        </span>
        <span className={styles.summary}>{record.fishingDes}</span>
      </span>
      <StatusBadge record={record} />
    </SoftCard>
  )
}

function StatusBadge({ record: { fishingStatus, fishNum } }: { record: AnalysisRecord }) {
  // Three outcomes: 1 is a trip made, 0 one not made, and whatever else counts as unmarked. A
  // catch count appears only with 1 and above zero, so status 1 with 3 fish reads "已出钓(3 尾)", and
  // with 0 fish just "已出钓".
  const went = fishingStatus === 1
  return (
    <span className={`${styles.status} ${went ? styles.went : ''}`}>
      {went && <CircleCheck />}
      <span>
        {went ? '已出钓' : fishingStatus === 0 ? '未出钓' : '未标记'}
        {went && fishNum > 0 && <small>({fishNum} 尾)</small>}
      </span>
    </span>
  )
}
