/*
 * Draws the day's scores as a curve and shows the hour and score of one point above it. Without a
 * touch that point is the present hour; a touch picks another through setPicked. The pick
 * remembers the hour in which it was made, which is how it runs out without a timer.
 */
import { useMemo, useState } from 'react'
import { clamp, nearestIndex } from '../../base/numbers'
import { HourCurve } from '../../common/charts/HourCurve'
import { SoftCard } from '../../common/controls/cards'
import { dash, twoDigits } from '../../common/format'
import { EmptyView } from '../../common/loading/loadStateViews'
import styles from './ActivityTrend.module.css'
import type { GoldenWindow, HourlyIndex } from './fishIndexData'
import { bestHour, currentHourIndex } from './indexHours'

interface Props {
  hourly: HourlyIndex[]
  windows: GoldenWindow[]
  now: Date
}

const hourLabels = [4, 8, 12, 16, 20]
const limits: [number, number] = [0, 100]

/** The day's scores; a finger on the curve reads any hour. */
export function ActivityTrend({ hourly, windows, now }: Props) {
  const [picked, setPicked] = useState<{ index: number; at: number }>()
  // A missing score stays undefined and is read out as a dash, while a score of 104 is drawn as
  // 100.
  const points = useMemo(
    () =>
      hourly.map(({ hour, score }) => ({ hour, value: score === undefined ? score : clamp(score, 0, 100) })),
    [hourly],
  )
  if (points.length === 0) {
    return (
      <SoftCard>
        <EmptyView text="暂无趋势数据" />
      </SoftCard>
    )
  }
  // A pick holds only while its at equals this index. If point 5 was picked at index 9, the
  // reading jumps to 10 once this becomes 10. A pick beyond the end of a shorter new list is
  // dropped as well.
  const present = currentHourIndex(hourly, now)
  // With the next hour the reading returns to now.
  const selected = picked?.at === present && picked.index < points.length ? picked.index : present
  const best = bestHour(hourly)
  const hours = points.map(({ hour }) => hour)
  const hourOf = (index: number) => hours[index] ?? 0
  // The touched hour may lie between two points, so the nearest one is taken.
  const pick = (hour: number) => setPicked({ index: nearestIndex(hours, hour), at: present })
  const reading = (
    <span className={styles.reading}>
      <span>时间：{twoDigits(hourOf(selected))}时</span>
      <b>分数：{points[selected]?.value ?? dash}</b>
    </span>
  )
  return (
    <SoftCard title="活跃趋势" trailing={reading}>
      <HourCurve
        label="活跃趋势曲线"
        points={points}
        colour="#5b7fdb"
        windows={windows}
        windowColour="#f59e0b"
        marked={hourOf(selected)}
        onPick={pick}
        dashedUpTo={hourOf(selected)}
        passedUpTo={hourOf(present)}
        limits={limits}
        tickText={value => value.toFixed(0)}
        hourLabels={hourLabels}
        marks={
          best?.score === undefined ? [] : [{ hour: best.hour, value: best.score, text: `最高${best.score}` }]
        }
        height={180}
      />
    </SoftCard>
  )
}
