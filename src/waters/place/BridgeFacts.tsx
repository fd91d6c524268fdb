import { BarChart3, Bot, ClipboardList, CloudSun, MapPinned, MessagesSquare } from 'lucide-react'
import { SoftCard, Spaced } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { dash, formatNumberOrDash } from '../../common/format'
import { distanceFromUser, type MapPlace } from '../place'
import type { SpotAdvice, SpotDetail, SpotFigures, SpotWeather } from '../spot/spotDetail'
import styles from './BridgeFacts.module.css'
import { Chips, Group, plainHours, Rows } from './factRows'

interface BridgeFactsProps {
  /** The server's answer. */
  detail: SpotDetail
  place: MapPlace
}

/** All that the server tells of a place, as plain rows; a block without data is left out. */
export function BridgeFacts({ detail, place }: BridgeFactsProps) {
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
            {nearbySpots.slice(0, 5).map((spot, index) => (
              <li key={spot.id ?? index}>
                {spot.name ?? '未命名点位'}
                <span>
                  <Distance metres={distanceFromUser(place, spot) ?? spot.distance} />
                </span>
              </li>
            ))}
          </ul>
        </SoftCard>
      )}
    </>
  )
}

const AdviceBlock = ({ analysis }: { analysis?: SpotAdvice }) =>
  analysis && (
    <SoftCard icon={Bot} title="AI分析">
      <Rows
        rows={[
          ['综合评分', analysis.score ?? dash],
          ['建议', analysis.aiAdvice ?? dash],
        ]}
      />
    </SoftCard>
  )

function WeatherBlock({ weather }: { weather?: SpotWeather }) {
  if (!weather) return null
  const { min, max } = weather.temperature ?? {}
  const isKnown = min !== undefined || max !== undefined
  const temperature = isKnown ? `${formatNumberOrDash(min)}~${formatNumberOrDash(max)}℃` : dash
  return (
    <SoftCard icon={CloudSun} title="天气">
      <Rows
        rows={[
          ['温度', temperature],
          ['建议', weather.suggestion ?? dash],
        ]}
      />
    </SoftCard>
  )
}

function CatchesBlock({ analysis }: { analysis?: SpotFigures }) {
  if (!analysis) return null
  const hours = analysis.goldenWindows.slice(0, 4)
  const days = analysis.catchDays.filter(({ count }) => count > 0).slice(-4)
  if (hours.length + days.length === 0) return null
  return (
    <SoftCard icon={BarChart3} title="数据分析">
      <Spaced>
        {hours.length > 0 && (
          <Group title="黄金时段">
            <Chips texts={hours.map(goldenHoursText)} />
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
}

type GoldenHours = SpotFigures['goldenWindows'][number]
const goldenHoursText = ({ avgScore, ...hours }: GoldenHours) =>
  `${plainHours(hours)} · ${avgScore ?? dash}分`
