import { FileClock } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { requireSignIn } from '../../account/requireSignIn'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { LoadingShapes } from '../../common/loading/LoadingShapes'
import { EmptyView, FailedView } from '../../common/loading/loadStateViews'
import type { NamedPlace } from '../../location/resolvePlace'
import { usePageModel } from '../../navigation/PageLife'
import { push } from '../../navigation/stack'
import { analysisHistoryPage } from '../../reports/pages'
import { ActivityTrend } from './ActivityTrend'
import { FilterBar } from './FilterBar'
import { FishingIndexModel } from './FishingIndexModel'
import styles from './FishingIndexPage.module.css'
import { GearAdvice } from './GearAdvice'
import { GoldenHoursCard } from './GoldenHoursCard'
import { HourlyStrip } from './HourlyStrip'

interface Props {
  place?: NamedPlace
  /** A tab of the main screen has no way back. */
  inTab?: boolean
}

/** Is it worth going out today, for this species, and when? */
export const FishingIndexPage = observer(({ place, inTab = false }: Props) => {
  const model = usePageModel(life => new FishingIndexModel(life, place))
  useEffect(() => model.showPlace(place), [model, place])
  const reports = (
    <HeaderAction label="历史分析记录" onClick={openReports}>
      <FileClock />
    </HeaderAction>
  )
  return (
    <Page title={model.title} actions={reports} showBack={!inTab} onRefresh={model.refresh} bare>
      <Sections model={model} />
    </Page>
  )
})

async function openReports() {
  if (await requireSignIn()) void push(analysisHistoryPage)
}

const Sections = observer(({ model }: { model: FishingIndexModel }) => {
  const { fishList } = model
  if (fishList.status === 'failed') {
    return <FailedView message={fishList.message} retry={() => fishList.reload()} />
  }
  if (fishList.status === 'loading') return <LoadingShapes />
  return (
    <CardColumn>
      <FilterBar model={model} />
      <TodaysIndex model={model} />
    </CardColumn>
  )
})

const TodaysIndex = observer(({ model }: { model: FishingIndexModel }) => {
  const { indexData, indexMessage, indexLoading, now } = model
  if (!model.place) return <EmptyView text="正在等待定位，请确认已允许获取位置" />
  if (indexLoading && !indexData) return <LoadingShapes />
  if (indexMessage) return <FailedView message={indexMessage} retry={model.refresh} />
  const { hourly = [], goldenWindowList = [], aiAdvice } = indexData ?? {}
  return (
    <div className={`${styles.index} ${indexLoading ? styles.outdated : ''}`}>
      <GoldenHoursCard
        hourly={hourly}
        windows={goldenWindowList}
        advice={aiAdvice?.fishingAdvice}
        now={now}
      />
      <ActivityTrend hourly={hourly} windows={goldenWindowList} now={now} />
      <HourlyStrip hourly={hourly} windows={goldenWindowList} now={now} />
      <GearAdvice method={model.fishingType} advice={aiAdvice?.gearAdvice} />
    </div>
  )
})
