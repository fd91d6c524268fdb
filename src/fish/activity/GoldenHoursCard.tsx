/*
 * Sums up the fishing day in one card: the present score, the day's best score, the good windows
 * and the advice. Everything is worked out anew on each render from the hourly scores, the windows
 * and the given time. Windows still to come stand above the advice; once all are over they move
 * below it.
 */
import { Lightbulb } from 'lucide-react'
import { hourOf } from '../../base/chinaTime'
import { CardHeading, SoftCard } from '../../common/controls/cards'
import { dash, twoDigits } from '../../common/format'
import { isOver, overText, windowText } from '../../common/hourWindow'
import type { GoldenWindow, HourlyIndex } from './fishIndexData'
import styles from './GoldenHoursCard.module.css'
import { bestHour, currentHourIndex, isNowInWindow, windowPeakScore } from './indexHours'

interface Props {
  /** Other species have other hours. */
  fishName: string
  hourly: HourlyIndex[]
  windows: GoldenWindow[]
  /** To whose sea whoever asks inland is sent. */
  coast?: string
  advice?: string
  now: Date
}

export function GoldenHoursCard({ fishName, hourly, windows, coast, advice, now }: Props) {
  // The scores alone don't make a card; it takes a window or an advice.
  if (windows.length === 0 && !advice) return null
  // Without a best hour the label below names the present hour, and its score is a dash.
  const best = bestHour(hourly)
  const golden = windows.some(window => isNowInWindow(window, now))
  const isPast = (window: GoldenWindow) => isOver(window, hourOf(now))
  // Also true for an empty list, which does no harm because hours is then false and draws nothing.
  const areAllPast = windows.every(isPast)
  // Unknown scores count as 0. Without windows this is -Infinity, but the value is used only when
  // there are some.
  const peak = Math.max(...windows.map(window => windowPeakScore(window, hourly) ?? 0))
  // Windows that are over go last, and both groups run by start. With starts 5, 9 and 17, the
  // first two over, the order is 17, 5, 9. The sort makes a copy, so the caller's array keeps its
  // order.
  const hours = windows.length > 0 && (
    <div>
      <CardHeading title={`今日${nameOf(peak)}时段`} trailing={fishName && `按${fishName}计算`} />
      {windows
        .toSorted((a, b) => Number(isPast(a)) - Number(isPast(b)) || a.start - b.start)
        .map(window => (
          <Window key={window.start} window={window} score={windowPeakScore(window, hourly)} now={now} />
        ))}
    </div>
  )
  return (
    <SoftCard className={styles.card}>
      {coast && <p className={styles.coast}>按{coast}海边的海况</p>}
      <div className={styles.scores}>
        <Score label="当前小时 · 满分100" score={hourly[currentHourIndex(hourly, now)]?.score} />
        <Score
          label={`今日最高 ${twoDigits(best?.hour ?? Math.floor(hourOf(now)))}时`}
          score={best?.score}
          golden={golden}
        />
      </div>
      {!areAllPast && hours}
      {advice && (
        <div className={styles.advice}>
          <h3>
            <Lightbulb />
            实战策略
          </h3>
          <p>{advice}</p>
        </div>
      )}
      {/* The advice names tomorrow's. */}
      {areAllPast && hours}
    </SoftCard>
  )
}

/** As on the page of a catch, where fish bite poorly up to 60. What hardly bites at all has no good hours. */
function nameOf(score?: number | string): string {
  // Both limits belong to the middle name: 61 is 黄金, 60 and 20 are 较好, 19 is 相对好些的. A missing
  // score becomes NaN, fails both comparisons and is 较好 as well.
  if (Number(score) > 60) return '黄金'
  return Number(score) < 20 ? '相对好些的' : '较好'
}

function Window({ window, score = dash, now }: { window: GoldenWindow; score?: number | string; now: Date }) {
  const over = isOver(window, hourOf(now))
  // Being over wins, so a window never carries both marks.
  const isNow = !over && isNowInWindow(window, now)
  return (
    <div className={styles.window} data-now={isNow} data-over={over}>
      <span>
        <small>
          {Number(score) > 60 ? '黄金作钓窗口' : `${nameOf(score)}时段`}
          {over ? ` · ${overText}` : isNow && ' · 现在'}
        </small>
        <strong>{windowText(window, ' - ')}</strong>
      </span>
      <b>{score}分</b>
    </div>
  )
}

function Score({ label, score, golden }: { label: string; score?: number; golden?: boolean }) {
  return (
    <div className={`${styles.score} ${golden ? styles.golden : ''}`}>
      <span>{label}</span>
      <strong>{score ?? dash}</strong>
    </div>
  )
}
