/*
 * Turns a `SpotDetail` that the caller has already loaded into a column of cards. `BridgeFacts`
 * draws the overview, tags and nearby spots itself and hands advice, weather and figures to one
 * block each. Those blocks decide for themselves whether they have anything to show. Single values
 * that are missing inside a card appear as a dash, so the rows keep their places.
 */
import { BarChart3, Bot, ClipboardList, CloudSun, MapPinned, MessagesSquare } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { hourOf } from '../../base/chinaTime'
import { SoftCard, Spaced } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { dash, formatNumberOrDash } from '../../common/format'
import { runningTime } from '../../common/minuteClock'
import { amountText } from '../../common/units'
import { userSettings } from '../../store/userSettings'
import { NeighbourDistance } from '../NeighbourDistance'
import { type MapPlace, nearestToUser } from '../place'
import type { SpotAdvice, SpotDetail, SpotFigures, SpotWeather } from '../spot/spotDetail'
import { dayTemperature } from '../spot/weatherTexts'
import styles from './BridgeFacts.module.css'
import { Chips, Group, plainHours, Rows } from './factRows'

interface BridgeFactsProps {
  /** What holds now of the server's answer. */
  detail: SpotDetail
  /**
   * Supplies the address when the detail has none, and the user's position by which the nearby
   * spots are sorted.
   */
  place: MapPlace
}

/** All that the server tells of a place, as plain rows; a block without data is left out. */
export function BridgeFacts({ detail, place }: BridgeFactsProps) {
  // `tags` and `nearbySpots` must be arrays, since their length is read unchecked. Of the spots,
  // the first five of the answer are taken and only then sorted by distance from the user, so
  // sorting changes their order but not which ones appear.
  const { tags, nearbySpots, address = place.address } = detail
  return (
    <>
      <SoftCard icon={ClipboardList} title="概览">
        <Rows
          rows={[
            ['距离', <Distance key="distance" metres={detail.distance} />],
            ['评分', formatNumberOrDash(detail.rating, 1)],
            ['来源', detail.sourceType === '1' ? '平台收录' : (detail.sourceType ?? dash)],
            ['地址', address ?? dash],
          ]}
        />
      </SoftCard>
      {tags.length > 0 && (
        <SoftCard icon={MessagesSquare} title="反馈标签">
          <Chips texts={tags} />
        </SoftCard>
      )}
      <AdviceBlock analysis={detail.advice} />
      <WeatherBlock weather={detail.weather} />
      <CatchesBlock analysis={detail.figures} />
      {nearbySpots.length > 0 && (
        <SoftCard icon={MapPinned} title="附近点位">
          <ul className={styles.nearby}>
            {nearestToUser(place, nearbySpots.slice(0, 5)).map((spot, index) => (
              <li key={spot.id ?? index}>
                {spot.name ?? '未命名点位'}
                <span>
                  <NeighbourDistance {...spot} />
                </span>
              </li>
            ))}
          </ul>
        </SoftCard>
      )}
    </>
  )
}

/**
 * The card appears as soon as there is an advice object, even if both values in it are missing;
 * then it shows two dashes.
 */
function AdviceBlock({ analysis }: { analysis?: SpotAdvice }) {
  if (!analysis) return null
  // These defaults replace only undefined, so a score of 0 is shown as 0.
  const { score = dash, aiAdvice = dash } = analysis
  return (
    <SoftCard icon={Bot} title="AI分析">
      <Rows
        rows={[
          ['综合评分', score],
          ['建议', aiAdvice],
        ]}
      />
    </SoftCard>
  )
}

/**
 * An observer of its own, because it reads the temperature unit from the user's settings while
 * rendering.
 */
const WeatherBlock = observer(({ weather }: { weather?: SpotWeather }) => {
  if (!weather) return null
  // The unit goes into `dayTemperature`, so the amount arrives ready for the user's choice and is
  // only formatted here.
  const temperature = amountText(dayTemperature(weather, userSettings.current.temperatureUnit))
  return (
    <SoftCard icon={CloudSun} title="天气" trailing={weather.source}>
      <Rows
        rows={[
          ['温度', temperature],
          ['建议', weather.suggestion ?? dash],
        ]}
      />
    </SoftCard>
  )
})

/**
 * Shows up to four golden windows and up to four days with catches; each group is left out when it
 * is empty.
 */
const CatchesBlock = observer(({ analysis }: { analysis?: SpotFigures }) => {
  if (!analysis) return null
  // One hour is read for the whole render, so all windows are worded against the same time.
  const hour = hourOf(runningTime())
  const hours = analysis.goldenWindows.slice(0, 4)
  // Days without a catch go first, then the last four of the rest stay. Counts of 2, 0, 1, 3, 0,
  // 5, 1 leave 2, 1, 3, 5, 1 and show 1, 3, 5, 1. Cutting before filtering would show fewer rows.
  // The end of the list is taken as the recent part, so its order matters.
  const days = analysis.catchDays.filter(({ count }) => count > 0).slice(-4)
  // Figures can be there and still hold nothing to show, for instance when each count is 0.
  // Without this check an empty card would appear.
  if (hours.length + days.length === 0) return null
  return (
    <SoftCard icon={BarChart3} title="数据分析">
      <Spaced>
        {hours.length > 0 && (
          <Group title="黄金时段">
            <Chips
              texts={hours.map(window => `${plainHours(window, hour)} · ${window.avgScore ?? dash}分`)}
            />
          </Group>
        )}
        {days.length > 0 && (
          <Group title="近期渔获">
            <Rows rows={days.map(day => [day.date, `${day.count} 条`])} />
          </Group>
        )}
      </Spaced>
    </SoftCard>
  )
})
