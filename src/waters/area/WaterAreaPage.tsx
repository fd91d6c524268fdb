import { observer } from 'mobx-react-lite'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { PlaceActionBar } from '../PlaceActionBar'
import { PlaceInfoCard } from '../PlaceInfoCard'
import type { MapPlace } from '../place'
import { ReviewsPanel } from '../reviews/ReviewsPanel'
import { ActiveAnglers } from './ActiveAnglers'
import { CatchTrendPanel } from './CatchTrendPanel'
import { WaterAreaModel } from './WaterAreaModel'
import { WaterOutline } from './WaterOutline'
import { WaterTabs } from './WaterTabs'
import { WeatherAndBiteCard } from './WeatherAndBiteCard'
import { isClosed, type WaterDetail } from './waterDetail'

export const WaterAreaPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(life => new WaterAreaModel(life, place))
  return (
    <Page
      title={model.name || '钓场详情'}
      onRefresh={model.refresh}
      footer={
        model.detail.value && (
          <PlaceActionBar
            follow={model.follow}
            onReview={model.review}
            onCorrect={model.correct}
            onNavigate={model.navigate}
          />
        )
      }
      bare
    >
      <LoadView state={model.detail} retry={model.refresh}>
        {detail => (
          <>
            <WaterOutline detail={detail} onTap={model.navigate} />
            <CardColumn>
              <PlaceInfoCard place={{ ...detail, name: model.name }} onNavigate={model.navigate} />
              {detail.weather && <WeatherAndBiteCard weather={detail.weather} />}
              {invites(detail, detail.anglers) && (
                <ActiveAnglers anglers={detail.anglers ?? []} place={place} />
              )}
              {invites(detail, detail.trend) && <CatchTrendPanel trend={detail.trend} place={place} />}
              <WaterTabs model={model.tabs} water={detail} />
              <ReviewsPanel model={model.reviews} />
            </CardColumn>
          </>
        )}
      </LoadView>
    </Page>
  )
})

/** An empty section asks for the first catch, which nobody may make at a closed water. */
const invites = (water: WaterDetail, entries: readonly unknown[] = []) =>
  entries.length > 0 || !isClosed(water)
