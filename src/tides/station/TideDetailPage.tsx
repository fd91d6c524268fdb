/*
 * Builds the page of one tide station from a single TideDetailModel, which holds the chosen day,
 * the picked hour and the loaded tides. The cards read that model and the day strip calls back
 * into it, so a change of day or hour reaches each of them through MobX, without state of the
 * page's own. Heavier parts below the first two cards wait in RenderWhenIdle.
 */
import { ChevronRight } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { dayOf } from '../../base/chinaTime'
import { CardColumn } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { EarlierNotice } from '../../common/loading/loadStateViews'
import { RenderWhenIdle } from '../../common/loading/RenderWhenIdle'
import { usePageModel } from '../../common/PageLife'
import { DangerStrip } from '../../common/sky/DangerStrip'
import { onAppState } from '../../platform/appState'
import { deployment } from '../../platform/deployment'
import { openWebView } from '../../web/pages'
import { AdviceCard } from '../AdviceCard'
import { DayStrip } from '../DayStrip'
import { DailyExtremes } from './DailyExtremes'
import { HourlyTable } from './HourlyTable'
import { TideCalendar } from './TideCalendar'
import { TideCard } from './TideCard'
import { TideDetailModel } from './TideDetailModel'
import styles from './TideDetailPage.module.css'
import { tideDays } from './tideDays'

interface Props {
  /**
   * A blank one makes the model show a message and close the page soon after.
   */
  stationNo: string
  /**
   * Stands in the title until the loaded tides bring a name of their own.
   */
  stationName?: string
}

export const TideDetailPage = observer(({ stationNo, stationName }: Props) => {
  const model = usePageModel(life => new TideDetailModel(life, stationNo, stationName, tideDays(stationNo)))
  // Drops a picked hour and reads the clock anew when the app's state changes. The arrow hands
  // back what onAppState returns, so React runs it as the effect's cleanup.
  useEffect(() => onAppState(model.showPresent), [model])
  const { tide } = model
  const strip = (
    <DayStrip
      days={model.availableDays}
      selectedDay={model.selectedDate}
      skycons={model.skyconByDay}
      onSelectDay={model.selectDay}
      now={model.now}
    />
  )
  // Drawn before any tides are there, too: dangers fall back to an empty list, while advice and
  // source wait for the detail.
  return (
    <Page title={model.title} pinned={strip} tellsHours bare>
      <DangerStrip dangers={model.detail?.dangers ?? []} day={dayOf(model.selectedDate)} />
      {tide.since && <EarlierNotice since={tide.since} />}
      <CardColumn>
        <TideCard model={model} />
        <DailyExtremes model={model} />
        <RenderWhenIdle>
          <HourlyTable model={model} />
          {model.detail && (
            <AdviceCard title={model.isToday ? '今日钓点评估' : '钓点评估'} text={model.assessment} />
          )}
          <TideCalendar page={model} />
          {model.detail?.source && <Source {...model.detail.source} weather={model.detail.weatherSource} />}
        </RenderWhenIdle>
      </CardColumn>
    </Page>
  )
})

/**
 * The path is appended to the web host as it stands, so it has to bring its own leading slash if
 * the host has none at its end.
 */
const Source = ({ text, path, weather }: { text: string; path: string; weather?: string }) => (
  <button
    type="button"
    className={styles.source}
    onClick={() => openWebView('潮汐数据来源', deployment.webHost + path)}
  >
    {text}
    {weather && ` 天气：${weather}`}
    <ChevronRight />
  </button>
)
