import { observer } from 'mobx-react-lite'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import type { NamedPlace } from '../../location/resolvePlace'
import { userSettings } from '../../store/userSettings'
import { CurrentCard } from './CurrentCard'
import { Dashboard } from './Dashboard'
import { FutureTable } from './FutureTable'
import { HourlyCharts } from './HourlyCharts'
import { LifeIndices } from './LifeIndices'
import { WeatherModel } from './WeatherModel'

interface Props {
  place?: NamedPlace
  /** A tab of the main screen has no way back. */
  inTab?: boolean
}

export const WeatherPage = observer(({ place, inTab = false }: Props) => {
  const model = usePageModel(life => new WeatherModel(life, place))
  const units = userSettings.current

  return (
    <Page title={model.title} showBack={!inTab} onRefresh={() => model.refresh()} bare>
      <LoadView state={model.weather}>
        {weather => (
          <CardColumn>
            <CurrentCard weather={weather} units={units} />
            <HourlyCharts weather={weather} units={units} />
            <Dashboard weather={weather} units={units} />
            <FutureTable days={weather.daily} units={units} />
            <LifeIndices entries={weather.lifeIndices} />
          </CardColumn>
        )}
      </LoadView>
    </Page>
  )
})
