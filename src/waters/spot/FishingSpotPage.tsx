import { observer } from 'mobx-react-lite'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { PhotoCarousel } from '../../media/PhotoCarousel'
import { PlaceActionBar } from '../PlaceActionBar'
import { PlaceInfoCard } from '../PlaceInfoCard'
import type { MapPlace } from '../place'
import { AiAnalysisCard } from './AiAnalysisCard'
import { DataAnalysisCard } from './DataAnalysisCard'
import { FeedbackCard } from './FeedbackCard'
import { FishingSpotModel } from './FishingSpotModel'
import { NearbySpots } from './NearbySpots'
import { ShareCard } from './ShareCard'
import { SpotCatches } from './SpotCatches'
import type { SpotDetail } from './spotDetail'
import { WeatherAdviceCard } from './WeatherAdviceCard'

export const FishingSpotPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(life => new FishingSpotModel(life, place))
  const bar = (
    <PlaceActionBar
      follow={model.follow}
      onReview={model.review}
      onCorrect={model.correct}
      onNavigate={model.navigate}
    />
  )
  return (
    <Page title={model.name || '钓点详情'} footer={model.detail.value && bar} bare>
      <LoadView state={model.detail}>
        {detail => (
          <CardColumn>
            {detail.photos.length > 0 && <PhotoCarousel photos={detail.photos} />}
            <PlaceInfoCard place={infoOf(detail, model.name)} onNavigate={model.navigate} mostPhotos={5} />
            {detail.advice && <AiAnalysisCard advice={detail.advice} />}
            {detail.figures && <DataAnalysisCard figures={detail.figures} />}
            {detail.weather && <WeatherAdviceCard weather={detail.weather} />}
            <SpotCatches catches={detail.catches} />
            <FeedbackCard feedback={detail.feedback} place={place} onReview={model.review} />
            <NearbySpots spots={detail.nearbySpots} placeOf={model.neighbour} />
            <ShareCard place={place} onCorrect={model.correct} />
          </CardColumn>
        )}
      </LoadView>
    </Page>
  )
})

const infoOf = (detail: SpotDetail, name: string) => ({
  ...detail,
  name,
  tags: detail.tags.slice(0, 3),
  reviews: detail.feedback?.count,
})
