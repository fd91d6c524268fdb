/*
 * Lays out the page of a water. The page model is made from the place, PlacePage hands over the
 * detail, and the outline and first cards are drawn from it. The sections below wait for
 * RenderWhenIdle. A section short of data is still drawn at an open water, where it can ask for a
 * catch, and left out at a closed one.
 */
import { observer } from 'mobx-react-lite'
import { closedWaters } from '../../banZones/closedWaters'
import { CardColumn } from '../../common/controls/cards'
import { RenderWhenIdle } from '../../common/loading/RenderWhenIdle'
import { runningTime } from '../../common/minuteClock'
import { usePageModel } from '../../common/PageLife'
import { isClosed } from '../closedTag'
import { PlaceInfoCard } from '../PlaceInfoCard'
import type { PlaceModel } from '../PlaceModel'
import { PlacePage } from '../PlacePage'
import type { MapPlace } from '../place'
import { ReviewsPanel } from '../reviews/ReviewsPanel'
import { ActiveAnglers } from './ActiveAnglers'
import { CatchTrendPanel, leastSpecies } from './CatchTrendPanel'
import { WaterAreaModel } from './WaterAreaModel'
import { WaterOutline } from './WaterOutline'
import { WaterTabs } from './WaterTabs'
import { WeatherAndBiteCard } from './WeatherAndBiteCard'
import { type WaterDetail, weatherNow } from './waterDetail'

export const WaterAreaPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(life => new WaterAreaModel(life, place))
  const { water } = model
  // With leastSpecies at 3, a closed water with two species in its trend has no trend card, with
  // three it has one. An open water has it in either case. The same holds for the anglers with a
  // minimum of one, so their list may be missing when the section is drawn and needs the empty
  // fallback.
  return (
    <PlacePage
      place={water}
      title={water.name || '钓场详情'}
      dangers={water.dangers}
      onRefresh={model.loads.refresh}
    >
      {detail => (
        <>
          <WaterOutline detail={detail} onTap={water.navigate} />
          <CardColumn>
            <FirstCards water={water} detail={detail} />
            <RenderWhenIdle>
              {invites(detail, detail.anglers) && (
                <ActiveAnglers anglers={detail.anglers ?? []} place={place} />
              )}
              {invites(detail, detail.trend, leastSpecies) && (
                <CatchTrendPanel trend={detail.trend} place={place} />
              )}
              <WaterTabs model={model.tabs} water={detail} />
              <ReviewsPanel place={water} />
            </RenderWhenIdle>
          </CardColumn>
        </>
      )}
    </PlacePage>
  )
})

/**
 * An observer of its own, so that a change in the dangers, the running time or the position
 * redraws these cards and not the outline or the tabs.
 */
const FirstCards = observer(
  ({ water, detail }: { water: PlaceModel<WaterDetail, string>; detail: WaterDetail }) => {
    const closed = isClosed(detail)
    // Whoever may not fish there needs no warning for it.
    const weather = weatherNow(detail.weather, closed ? [] : water.dangers, new Date(runningTime()))
    // A closed water gets no bite score in either card: here it is left undefined, and the weather
    // card is told by closed. Without weather the second card is missing and the first has no
    // score.
    return (
      <>
        <PlaceInfoCard
          place={infoOf(detail, water)}
          today={{ label: '今日鱼口', score: closed ? undefined : weather?.dayIndex }}
          onNavigate={water.navigate}
        />
        {weather && <WeatherAndBiteCard weather={weather} closed={closed} />}
      </>
    )
  },
)

/** Without the user's position, the distance was counted from the water itself. */
const infoOf = (detail: WaterDetail, { name, place, position }: PlaceModel<WaterDetail, string>) => ({
  ...detail,
  name,
  seasons: closedWaters.notesOn(position),
  distance: place.userPosition && detail.distance,
})

/** A section with less than it needs asks for a catch, which nobody may make at a closed water. */
const invites = (water: WaterDetail, entries: readonly unknown[] = [], needed = 1) =>
  entries.length >= needed || !isClosed(water)
