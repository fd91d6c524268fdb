/*
 * Shows the raw answer about a spot as cards of labelled rows and chips. Nothing in the answer is
 * taken for granted: small helpers at the end read each value, turning an unreadable text into a
 * dash and an unreadable list into an empty one. The first card is drawn in any case; the others
 * depend on whether their part of the answer holds anything.
 */
import { BarChart3, Bot, ClipboardList, CloudSun, MapPinned, MessagesSquare } from 'lucide-react'
import type { ReactNode } from 'react'
import { LabelValueRow, PillTag, SoftCard, Spaced } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { dash, formatNumberOrDash } from '../../common/format'
import { anyRecord, type LooseRecord, listOf, text } from '../../common/values'
import type { MapPlace } from '../place'
import styles from './SpotBlocks.module.css'

interface SpotBlocksProps {
  /** The server's answer about a spot. */
  detail: LooseRecord
  place: MapPlace
}

/** All that is known of a spot, as plain rows; a block without data is left out. */
export function SpotBlocks({ detail, place }: SpotBlocksProps) {
  // Anything but a list gives no tags, and with that no card.
  const tags = listOf(text)(detail.feedbackTags) ?? []
  const nearby = records(detail.nearWaterSpotList).slice(0, 5)
  // The server's address comes first, then the two that the place may bring along. `??` passes
  // over only null and undefined, so an empty text from the server is kept.
  const address = detail.address ?? place.address ?? place.properties.address
  return (
    <>
      <SoftCard icon={ClipboardList} title="概览">
        <Rows
          rows={[
            ['距离', <Distance key="distance" km={detail.distance} />],
            ['评分', formatNumberOrDash(detail.rating, 1)],
            ['来源', textOrDash(detail.sourceType)],
            ['地址', textOrDash(address)],
          ]}
        />
      </SoftCard>
      {tags.length > 0 && (
        <SoftCard icon={MessagesSquare} title="反馈标签">
          <Chips texts={tags} />
        </SoftCard>
      )}
      <AdviceBlock analysis={filled(detail.aiAnalysis)} />
      <WeatherBlock weather={filled(detail.dayWeather)} />
      <CatchesBlock analysis={filled(detail.dataAnalysis)} />
      {nearby.length > 0 && (
        <SoftCard icon={MapPinned} title="附近点位">
          <ul className={styles.nearby}>
            {nearby.map((spot, index) => (
              <li key={text(spot.id) ?? index}>
                {text(spot.name) ?? '未命名点位'}
                <span>
                  <Distance km={spot.distance} />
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
 * Without an analysis this gives undefined, which React draws as nothing.
 */
const AdviceBlock = ({ analysis }: { analysis?: LooseRecord }) =>
  analysis && (
    <SoftCard icon={Bot} title="AI分析">
      <Rows
        rows={[
          ['综合评分', textOrDash(analysis.score)],
          ['建议', textOrDash(analysis.aiAdvice)],
        ]}
      />
    </SoftCard>
  )

function WeatherBlock({ weather }: { weather?: LooseRecord }) {
  if (!weather) return null
  // Without a range at all there is one dash; with only one end known, the other end alone becomes
  // a dash, as in "12~" and a dash before the unit.
  const range = anyRecord(weather.temperature)
  const temperature = range ? `${formatNumberOrDash(range.min)}~${formatNumberOrDash(range.max)}℃` : dash
  return (
    <SoftCard icon={CloudSun} title="天气">
      <Rows
        rows={[
          ['温度', temperature],
          ['建议', textOrDash(weather.suggestion)],
        ]}
      />
    </SoftCard>
  )
}

function CatchesBlock({ analysis }: { analysis?: LooseRecord }) {
  if (!analysis) return null
  // Both lists are cut to their first four entries, in the order in which the server sends them.
  const hours = records(analysis.goldenWindowList).slice(0, 4)
  const days = records(analysis.catchRecordDaysFish).slice(0, 4)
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
            <Rows rows={days.map(day => [text(day.date) ?? '日期', `${textOrDash(day.count)} 条`])} />
          </Group>
        )}
      </Spaced>
    </SoftCard>
  )
}

/**
 * Start "5", end "7" and score "80" give "5:00-7:00 · 80分". A missing part becomes a dash while
 * the rest stays readable.
 */
const goldenHoursText = ({ startHour, endHour, avgScore }: LooseRecord) =>
  `${textOrDash(startHour)}:00-${textOrDash(endHour)}:00 · ${textOrDash(avgScore)}分`

const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <Spaced gap={6}>
    <h3 className={styles.subtitle}>{title}</h3>
    {children}
  </Spaced>
)

const Rows = ({ rows }: { rows: [label: string, value: ReactNode][] }) => (
  <Spaced gap={8}>
    {rows.map(([label, value]) => (
      <LabelValueRow key={label} label={label} value={value} />
    ))}
  </Spaced>
)

/**
 * Each text is also its chip's key, so the texts of one call should differ.
 */
const Chips = ({ texts }: { texts: string[] }) => (
  <div className={styles.chips}>
    {texts.map(each => (
      <PillTag key={each}>{each}</PillTag>
    ))}
  </div>
)

/**
 * `??` lets an empty text through if the reader gives one; only a value that cannot be read as
 * text becomes the dash.
 */
const textOrDash = (value: unknown) => text(value) ?? dash
const records = (value: unknown) => listOf(anyRecord)(value) ?? []

/**
 * The server may send `{}` for a part it knows nothing about. Treating that like a missing part
 * keeps the block from showing a card full of dashes.
 */
function filled(value: unknown): LooseRecord | undefined {
  const found = anyRecord(value)
  return found && Object.keys(found).length > 0 ? found : undefined
}
