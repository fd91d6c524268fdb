/*
 * Shows one analysis report, found by its id, with its advice and the catches that belong to it. A
 * load state made for the page fetches the report, and the observer draws again as that state
 * changes. Until a value is there, the title is the general heading and there are no buttons.
 * Sharing is a local switch that opens a dialog over the loaded report.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { recordCatch } from '../catches/recordCatch'
import { catchChanges } from '../caught/catchChanges'
import { CardColumn } from '../common/controls/cards'
import { Page } from '../common/controls/Page'
import { WideButton } from '../common/controls/WideButton'
import { formatDay } from '../common/days'
import { LoadState } from '../common/loading/LoadState'
import { EmptyView, LoadView } from '../common/loading/loadStateViews'
import { usePageModel } from '../common/PageLife'
import styles from './AnalysisReportPage.module.css'
import type { AnalysisReport } from './analysisReport'
import { fetchAnalysisReport, findLastReport } from './api'
import { FishingAdviceCard } from './FishingAdviceCard'
import { RelatedCatches } from './RelatedCatches'
import { ShareReportDialog } from './ShareReportDialog'

const heading = '钓况解读报告'

/** "03月05日 - 黑鲷" */
const titleOf = ({ date, fishTypes }: AnalysisReport) =>
  date ? `${formatDay(date, 'MM月dd日')} - ${fishTypes}` : fishTypes

export const AnalysisReportPage = observer(({ id }: { id: string }) => {
  const report = usePageModel(life => {
    // The signal goes on to the request, so that the load state can break it off.
    const state = new LoadState(life, signal => fetchAnalysisReport(id, signal), {
      subject: id,
      known: findLastReport,
    })
    // The report carries its related catches with it, so a change to the catches means that it has
    // to be fetched anew.
    catchChanges.follow(life, state.renew)
    return state
  })
  // The dialog is drawn inside the loaded content, since it needs the report itself; closing it
  // only turns this back.
  const [sharing, setSharing] = useState(false)
  // Handed to the page as its footer only when the report has a value, so nobody can share one
  // that isn't there yet.
  const buttons = (
    <div className={styles.buttons}>
      <WideButton look="outlined" onClick={() => setSharing(true)}>
        分享报告
      </WideButton>
      <WideButton onClick={() => recordCatch()}>记渔获</WideButton>
    </div>
  )
  return (
    <Page
      title={report.value ? titleOf(report.value) : heading}
      footer={report.value && buttons}
      tellsHours
      bare
    >
      <LoadView state={report}>
        {loaded => (
          <CardColumn>
            <header className={styles.header}>
              <h2>{heading}</h2>
              {loaded.cityName} {loaded.address}
            </header>
            {loaded.advice ? <FishingAdviceCard advice={loaded.advice} /> : <EmptyView text="暂无解读内容" />}
            <RelatedCatches catches={loaded.relatedCatches} />
            {sharing && <ShareReportDialog report={loaded} onClose={() => setSharing(false)} />}
          </CardColumn>
        )}
      </LoadView>
    </Page>
  )
})
