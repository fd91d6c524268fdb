/*
 * Shows a month of small moons that can be turned by arrows, by a picker or by a quick sideways
 * flick. All three end in `show`, which keeps the old month beside the new one so that both can
 * slide. The calendar has its own month and follows no day chosen elsewhere on the page.
 */
import { CalendarDays, ChevronDown, ChevronLeft, ChevronRight } from 'lucide-react'
import { type PointerEvent, useRef, useState } from 'react'
import { getMoonIllumination } from 'suncalc'
import { hourMs } from '../../base/chinaTime'
import { SoftCard } from '../../common/controls/cards'
import { calendarDate, isSameDay } from '../../common/days'
import { trueNow } from '../../net/serverClock'
import { MonthDays, Weekdays } from '../MonthDays'
import { firstOfMonth, monthTitle, shiftMonth } from '../monthGrid'
import { pickMonth } from './MonthPicker'
import styles from './MoonCalendar.module.css'
import { MoonPicture } from './MoonPicture'

/** The shown month, and the one before it, which is still sliding away. */
interface Shown {
  month: Date
  /**
   * Missing until the first change, so the first month appears without sliding in; afterwards it
   * stays until the next change replaces it.
   */
  leaving?: Date
  forward: boolean
}

/** Pixels in a second; a slower finger turns to no other month. */
const flick = 300

export function MoonCalendar() {
  const [{ month, leaving, forward }, setShown] = useState<Shown>({
    month: firstOfMonth(new Date(trueNow())),
    forward: true,
  })
  const show = (next: Date, ahead: boolean) => {
    // The same month again must change nothing: it would be drawn as both leaving and shown, two
    // siblings with one key.
    if (next.getTime() !== month.getTime()) setShown({ month: next, leaving: month, forward: ahead })
  }
  const changeMonth = (step: number) => show(shiftMonth(month, step), step > 0)
  const pick = async () => {
    const picked = await pickMonth(month)
    // Nothing is picked when the dialog is just closed, and the month stays.
    if (picked) show(picked, forward)
  }
  return (
    // The page's swiper, which turns to another day, leaves this card alone.
    <div className={`${styles.flick} swiper-no-swiping`} {...useFlick(changeMonth)}>
      <SoftCard className={styles.card}>
        <header className={styles.header}>
          <CalendarDays />
          <h2>月相历</h2>
          <span className={styles.switch}>
            <button type="button" aria-label="上个月" onClick={() => changeMonth(-1)}>
              <ChevronLeft />
            </button>
            <button type="button" className={styles.title} onClick={pick}>
              {monthTitle(month)}
              <ChevronDown />
            </button>
            <button type="button" aria-label="下个月" onClick={() => changeMonth(1)}>
              <ChevronRight />
            </button>
          </span>
        </header>
        <Weekdays />
        <div className={`${styles.months} ${forward ? '' : styles.backward}`}>
          {leaving && (
            <MonthDays key={leaving.getTime()} month={leaving} className={styles.leaving}>
              {moonOf}
            </MonthDays>
          )}
          <MonthDays key={month.getTime()} month={month} className={leaving && styles.entering}>
            {moonOf}
          </MonthDays>
        </div>
      </SoftCard>
    </div>
  )
}

/** As it is at noon. */
function moonOf(day: Date) {
  // The day starts at midnight, hence the twelve hours. The phase runs from 0 to 1, so times 29.5
  // it gives days: 0.5 becomes 14.75, the age at which `MoonPicture` changes from waxing to
  // waning.
  const { fraction, phase } = getMoonIllumination(new Date(day.getTime() + 12 * hourMs))
  return (
    <div className={`${styles.day} ${isSameDay(day, trueNow()) ? styles.today : ''}`}>
      <MoonPicture fraction={fraction} age={phase * 29.5} size={18} />
      {calendarDate(day).day}
    </div>
  )
}

/** A finger that leaves fast sideways turns to another month. */
function useFlick(turn: (step: number) => void) {
  // A ref, since moves come many times a second and none of them needs a render.
  const last = useRef({ x: 0, time: 0, speed: 0 })
  return {
    onPointerDown({ clientX: x, timeStamp: time }: PointerEvent) {
      last.current = { x, time, speed: 0 }
    },
    onPointerMove({ clientX: x, timeStamp: time }: PointerEvent) {
      const before = last.current
      // Two events may bear the same time, and dividing by zero would spoil the speed. 8 pixels in
      // 16 milliseconds make 500 a second.
      if (time > before.time)
        last.current = { x, time, speed: ((x - before.x) / (time - before.time)) * 1000 }
    },
    onPointerUp({ timeStamp }: PointerEvent) {
      const { speed, time } = last.current
      // A finger that rested for 100 milliseconds before lifting does not count, however fast it
      // was. Leftwards the speed is negative and the next month comes.
      if (Math.abs(speed) > flick && timeStamp - time < 100) turn(speed < 0 ? 1 : -1)
    },
  }
}
