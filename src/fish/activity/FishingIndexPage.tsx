/*
 * Shows the fishing index of one place, either the one passed in or the user's own. A single
 * FishingIndexModel holds the species list, the index and the clock, and the components below draw
 * from it and keep no state of their own. Loading goes in two steps: Sections waits for the
 * species list, and TodaysIndex then waits for the index of the selected species. A pull to
 * refresh goes to the model, which loads both anew.
 */
import { FileClock } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { closedWaters } from '../../banZones/closedWaters'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { EmptyView, LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { DangerStrip } from '../../common/sky/DangerStrip'
import type { NamedPlace } from '../../location/resolvePlace'
import { UnknownPlaceNote } from '../../location/UnknownPlaceNote'
import { requireSignIn } from '../../navigation/requireSignIn'
import { push } from '../../navigation/stack'
import { analysisHistoryPage } from '../../reports/pages'
import { WarningNote } from '../WarningNote'
import { ActivityTrend } from './ActivityTrend'
import { FilterBar } from './FilterBar'
import { FishingIndexModel } from './FishingIndexModel'
import styles from './FishingIndexPage.module.css'
import { indexNow } from './fishIndexData'
import { GearAdvice } from './GearAdvice'
import { GoldenHoursCard } from './GoldenHoursCard'
import { HourlyStrip } from './HourlyStrip'
import { SpeciesLink } from './SpeciesLink'

interface Props {
  /**
   * Handed to the model's constructor. Without it the model asks for the user's location, and the
   * page adds UnknownPlaceNote.
   */
  place?: NamedPlace
  /** A tab of the main screen has no way back. */
  inTab?: boolean
}

/** Is it worth going out today, for this species, and when? */
export const FishingIndexPage = observer(({ place, inTab = false }: Props) => {
  const model = usePageModel(life => new FishingIndexModel(life, place))
  const reports = (
    <HeaderAction label="历史分析记录" onClick={openReports}>
      <FileClock />
    </HeaderAction>
  )
  return (
    <Page title={model.title} actions={reports} showBack={!inTab} onRefresh={model.refresh} tellsHours bare>
      <DangerStrip dangers={model.dangers} />
      {!place && <UnknownPlaceNote />}
      <Sections model={model} />
    </Page>
  )
})

async function openReports() {
  // The history page opens only if requireSignIn resolves to a truthy value; otherwise the tap has
  // no further effect here.
  if (await requireSignIn()) void push(analysisHistoryPage)
}

/**
 * Needs no observer: it reads only model.fishList, a field that is set once in the constructor.
 */
const Sections = ({ model }: { model: FishingIndexModel }) => (
  <LoadView state={model.fishList} ageless>
    {() => (
      <CardColumn>
        <FilterBar model={model} />
        {/* In a box of its own: beside the column's gaps, its age would take room before it is seen. */}
        <div>
          <TodaysIndex model={model} />
        </div>
      </CardColumn>
    )}
  </LoadView>
)

/**
 * Reads model.now, which the model moves on every minute, so the marks of the present hour follow
 * the clock without a new request.
 */
const TodaysIndex = observer(({ model }: { model: FishingIndexModel }) => {
  const { index, now } = model
  // The model has no subject for the index while place or species is missing, so nothing would be
  // loaded. Each case gets a text that says what is being waited for.
  if (!model.place) return <EmptyView text="正在等待定位，请确认已允许获取位置" />
  // Taken out as a constant because TypeScript forgets the check of model.place inside the
  // callback below.
  const { position } = model.place
  if (!model.selectedFish) return <EmptyView text="暂无鱼种数据" />
  return (
    <LoadView state={index}>
      {told => {
        const { hourly, goldenWindowList, aiAdvice } = indexNow(told, model.dangers, now)
        // An index can carry a position of its own, and the notes must then be about that water.
        // The shown place serves only when it has none.
        const { from: closing } = closedWaters.notesOn(told.position ?? position)
        return (
          <div className={styles.index}>
            {closing && <WarningNote>此处{closing}</WarningNote>}
            {told.fishingRule && <WarningNote>{told.fishingRule}</WarningNote>}
            <GoldenHoursCard
              fishName={model.selectedFish?.fishName ?? ''}
              hourly={hourly}
              windows={goldenWindowList}
              coast={told.coast}
              advice={aiAdvice?.fishingAdvice}
              now={now}
            />
            <ActivityTrend hourly={hourly} windows={goldenWindowList} now={now} />
            <HourlyStrip hourly={hourly} windows={goldenWindowList} now={now} />
            <GearAdvice method={model.fishingType} advice={aiAdvice?.gearAdvice} />
            {model.selectedFish && <SpeciesLink fish={model.selectedFish} />}
          </div>
        )
      }}
    </LoadView>
  )
})
