/*
 * Draws the page of a fishing spot from one `PlaceModel`, which loads the detail and holds the
 * name, the dangers and the actions. `PlacePage` hands the loaded detail to its child function,
 * where `spotNow` adjusts it to the dangers and the running minute. The cards below take that
 * adjusted detail, not the raw one, so that they agree with each other.
 */
import { observer } from 'mobx-react-lite'
import { closedWaters } from '../../banZones/closedWaters'
import { CardColumn } from '../../common/controls/cards'
import { RenderWhenIdle } from '../../common/loading/RenderWhenIdle'
import { runningTime } from '../../common/minuteClock'
import { usePageModel } from '../../common/PageLife'
import { WarningNote } from '../../fish/WarningNote'
import { PhotoCarousel } from '../../media/PhotoCarousel'
import { isClosed, isForbidden } from '../closedTag'
import { PlaceInfoCard } from '../PlaceInfoCard'
import { PlaceModel } from '../PlaceModel'
import { PlacePage } from '../PlacePage'
import type { MapPlace } from '../place'
import { AiAnalysisCard } from './AiAnalysisCard'
import { fetchSpotDetail, spotDetails } from './api'
import { DataAnalysisCard } from './DataAnalysisCard'
import { FeedbackCard } from './FeedbackCard'
import { NearbySpots } from './NearbySpots'
import { ShareCard } from './ShareCard'
import { SpotCatches } from './SpotCatches'
import { type SpotDetail, withoutToday } from './spotDetail'
import { spotNow } from './spotNow'
import { WeatherAdviceCard } from './WeatherAdviceCard'

export const FishingSpotPage = observer(({ place }: { place: MapPlace }) => {
  // The model lives as long as the page. `known` gives it the detail from an earlier visit by the
  // same id that `subject` names.
  const spot = usePageModel(
    life =>
      new PlaceModel(life, place, {
        subject: place.id,
        load: signal => fetchSpotDetail(place, signal),
        known: spotDetails.known,
        exactly: true,
        withoutToday,
      }),
  )
  // The clock is read within the child function, so each drawing of the cards works with the time
  // at that moment. An empty name also falls back to the general title.
  return (
    <PlacePage place={spot} title={spot.name || '钓点详情'} dangers={spot.dangers}>
      {told => <Cards detail={spotNow(told, spot.dangers, new Date(runningTime()))} spot={spot} />}
    </PlacePage>
  )
})

/**
 * The warning, photos and info card are drawn at once; the rest waits in `RenderWhenIdle`, so that
 * the top of the page is not held up. A closed spot gets no score in the info card. The catches go
 * by `isForbidden` instead of `isClosed`, so the two must not be swapped.
 */
function Cards({ detail, spot }: { detail: SpotDetail; spot: PlaceModel<SpotDetail> }) {
  const { place } = spot
  return (
    <CardColumn>
      {detail.fishingRule && <WarningNote>{detail.fishingRule}</WarningNote>}
      {detail.photos.length > 0 && <PhotoCarousel photos={detail.photos} />}
      <PlaceInfoCard
        place={infoOf(detail, spot)}
        today={{
          label: '今日推荐',
          score: isClosed(detail) ? undefined : detail.advice?.score,
          windows: detail.figures?.goldenWindows,
        }}
        onNavigate={spot.navigate}
        mostPhotos={5}
      />
      <RenderWhenIdle>
        {detail.advice && <AiAnalysisCard advice={detail.advice} />}
        {detail.figures && <DataAnalysisCard figures={detail.figures} />}
        {detail.weather && <WeatherAdviceCard weather={detail.weather} closed={isClosed(detail)} />}
        <SpotCatches
          catches={detail.catches}
          closed={isForbidden(detail)}
          hasNeighbours={detail.nearbySpots.length > 0}
        />
        <FeedbackCard feedback={detail.feedback} place={spot} />
        <NearbySpots spots={detail.nearbySpots} place={place} />
        <ShareCard place={place} onCorrect={spot.correct} />
      </RenderWhenIdle>
    </CardColumn>
  )
}

/**
 * The detail is spread first so that the fields after it win: the name is the model's, and only
 * the first three tags are kept. For the address, city A and district B before "B 1" give "AB 1"
 * only if B is not in it already; as it is, just A is put in front. Without feedback the number of
 * reviews stays undefined.
 */
const infoOf = (detail: SpotDetail, { name, position }: PlaceModel<SpotDetail>) => ({
  ...detail,
  name,
  seasons: closedWaters.notesOn(position),
  address: addressOf(detail),
  tags: detail.tags.slice(0, 3),
  reviews: detail.feedback?.count,
})

/** With its city and district, unless the address names them itself. */
const addressOf = ({ cityName, adName, address = '' }: SpotDetail) =>
  [cityName, adName].filter(part => part && !address.includes(part)).join('') + address
