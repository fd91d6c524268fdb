/*
 * Lists the moon's rise, set and two transits for one day. Each moment gets its clock time and
 * below it either a note, such as that it falls on a neighbouring day, or a bar for its place in
 * the day.
 */
import { ArrowDownToLine, MoonStar, Sunrise, Sunset, Telescope } from 'lucide-react'
import type { ComponentType } from 'react'
import { dayMs, minuteMs } from '../../base/chinaTime'
import { clamp } from '../../base/numbers'
import { SoftCard } from '../../common/controls/cards'
import { clockText, isSameDay } from '../../common/days'
import { ShareBar } from '../../common/drawings/ShareBar'
import styles from './MoonTimes.module.css'
import type { MoonDay } from './moonDay'

export function MoonTimes({ moon, date }: { moon: MoonDay; date: Date }) {
  const { rise, set, upperTransit, lowerTransit } = moon
  // Needs both transits; without this text the lower one gets a bar.
  const apart = upperTransit && lowerTransit ? durationText(upperTransit, lowerTransit) : undefined
  return (
    <SoftCard icon={MoonStar} title="天文时刻">
      <div className={styles.times}>
        <Moment
          icon={Sunrise}
          label="月出"
          time={rise}
          date={date}
          note={moon.riseOnPreviousDay ? '前日' : undefined}
        />
        <Moment
          icon={Sunset}
          label="月落"
          time={set}
          date={date}
          note={moon.setOnNextDay ? '次日' : undefined}
        />
        <Moment
          icon={Telescope}
          label="中天"
          time={upperTransit}
          date={date}
          note={upperTransit && !isSameDay(upperTransit, date) ? '次日' : '最佳观测'}
          best
        />
        <Moment icon={ArrowDownToLine} label="下中天" time={lowerTransit} date={date} note={apart} />
      </div>
    </SoftCard>
  )
}

interface MomentProps {
  icon: ComponentType
  label: string
  time?: Date
  /**
   * The start of the day, as the bar measures from it.
   */
  date: Date
  /** In its place, a bar shows how far into the day the moment lies. */
  note?: string
  best?: boolean
}

function Moment({ icon: MomentIcon, label, time, date, note, best }: MomentProps) {
  // 06:00 gives 0.25. Moments outside the day are held at its ends, and a missing one leaves the
  // bar at 0.
  const share = time ? clamp((time.getTime() - date.getTime()) / dayMs, 0, 1) : 0
  return (
    <div className={`${styles.moment} ${best ? styles.best : ''}`}>
      <span>
        <MomentIcon />
        {label}
      </span>
      <time>{clockText(time)}</time>
      {note ? <small>{note}</small> : <ShareBar share={share} />}
    </div>
  )
}

function durationText(from: Date, to: Date): string {
  // Begun minutes are dropped, so 59 seconds count as none.
  const minutes = Math.floor((to.getTime() - from.getTime()) / minuteMs)
  // 745 minutes give 12 and 25, told as "12时25分"; 720 leave no rest and read "12小时".
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60]
  return rest < 1 ? `预计时长 ${hours}小时` : `预计时长 ${hours}时${rest}分`
}
