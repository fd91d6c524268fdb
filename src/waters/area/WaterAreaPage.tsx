import { observer } from 'mobx-react-lite'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../navigation/PageLife'
import { PlaceActionBar } from '../PlaceActionBar'
import { PlaceInfoCard } from '../PlaceInfoCard'
import type { MapPlace } from '../place'
import { ActiveAnglers } from './ActiveAnglers'
import { CatchTrendPanel } from './CatchTrendPanel'
import { WaterAreaModel } from './WaterAreaModel'
import { WaterOutline } from './WaterOutline'
import { WaterTabs } from './WaterTabs'
import { WeatherAndBiteCard } from './WeatherAndBiteCard'

export const WaterAreaPage = observer(({ place }: { place: MapPlace }) => {
  const model = usePageModel(life => new WaterAreaModel(life, place))
  return (
    <Page
      title={model.name}
      onRefresh={model.refresh}
      footer={model.detail.value && <PlaceActionBar follow={model.follow} onNavigate={model.navigate} />}
      bare
    >
      <LoadView state={model.detail}>
        {detail => (
          <>
            <WaterOutline detail={detail} onTap={model.navigate} />
            <CardColumn>
              <PlaceInfoCard
                place={{ ...detail, name: model.name, photos: detail.newest?.picList }}
                onNavigate={model.navigate}
              />
              {detail.weather && <WeatherAndBiteCard weather={detail.weather} />}
              <ActiveAnglers anglers={detail.anglers ?? []} />
              <CatchTrendPanel trend={detail.trend} />
              <WaterTabs model={model.tabs} water={detail} />
            </CardColumn>
          </>
        )}
      </LoadView>
    </Page>
  )
})
