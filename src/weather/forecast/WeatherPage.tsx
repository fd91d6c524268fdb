/*
 * Shows the weather page for a given place, or for the user's own place when none is given. A
 * WeatherModel tied to the page's life does the loading. LoadView passes each loaded answer
 * through present to Cards, which hands the resulting snapshot to the single cards together with
 * the user's units.
 */
import { observer } from 'mobx-react-lite'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loading/loadStateViews'
import { RenderWhenIdle } from '../../common/loading/RenderWhenIdle'
import { usePageModel } from '../../common/PageLife'
import { DangerStrip } from '../../common/sky/DangerStrip'
import type { NamedPlace } from '../../location/resolvePlace'
import { UnknownPlaceNote } from '../../location/UnknownPlaceNote'
import { userSettings } from '../../store/userSettings'
import { CurrentCard } from './CurrentCard'
import { Dashboard } from './Dashboard'
import { FutureTable } from './FutureTable'
import { HourlyCharts } from './HourlyCharts'
import { LifeIndices } from './LifeIndices'
import { WeatherModel } from './WeatherModel'
import type { WeatherSnapshot } from './weatherSnapshot'

interface Props {
  place?: NamedPlace
  /** A tab of the main screen has no way back. */
  inTab?: boolean
}

export const WeatherPage = observer(({ place, inTab = false }: Props) => {
  // Without a place the model also asks for the phone's location and follows it; with one it stays
  // with that place. The note about an unknown place below depends on the same distinction.
  const model = usePageModel(life => new WeatherModel(life, place))
  return (
    <Page title={model.title} showBack={!inTab} onRefresh={() => model.refresh()} tellsHours bare>
      {!place && <UnknownPlaceNote />}
      <LoadView state={model.weather}>{told => <Cards weather={model.present(told)} />}</LoadView>
    </Page>
  )
})

const Cards = observer(({ weather }: { weather: WeatherSnapshot }) => {
  // Read here and not in the page, so the cards take the units from one place and a change of them
  // need not touch the model or its loaded answer.
  const units = userSettings.current
  return (
    <>
      <DangerStrip dangers={weather.dangers} />
      <CardColumn>
        <CurrentCard weather={weather} units={units} />
        <HourlyCharts weather={weather} units={units} />
        <RenderWhenIdle>
          <Dashboard weather={weather} units={units} />
          <FutureTable days={weather.daily} units={units} />
          <LifeIndices entries={weather.lifeIndices} />
        </RenderWhenIdle>
      </CardColumn>
    </>
  )
})
