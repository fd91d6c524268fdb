/*
 * Draws the card for the day that the model shows: a header, the chart and the picked hour. All
 * three parts read one TideDetailModel and redraw as observers when the values they read change.
 * Until the day's detail is there, the header leaves a blank in place of the height, while the day
 * and the row of the current stay. Below the height, today gets the direction of the water and its
 * next turn, another day its highest and lowest water.
 */
import { ArrowDownRight, ArrowUpRight, CalendarDays } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { XY } from '../../common/charts/SmoothLine'
import { PillTag, SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { hourText } from '../../common/hourWindow'
import { currentSpeeds, type Units, waterHeights } from '../../common/units'
import { userSettings } from '../../store/userSettings'
import { TermIcon } from '../TermDialog'
import { SelectedHour } from './SelectedHour'
import styles from './TideCard.module.css'
import { TideChart } from './TideChart'
import type { TideCourse, TideTurn } from './TideCourse'
import type { TideDetailModel } from './TideDetailModel'

export const TideCard = observer(({ model }: { model: TideDetailModel }) => (
  <SoftCard>
    <Header model={model} />
    <TideChart model={model} />
    <SelectedHour model={model} />
  </SoftCard>
))

const Header = observer(({ model }: { model: TideDetailModel }) => {
  // The model keeps metres; the user's unit is applied here at the point of writing. The course
  // may be missing, hence the optional calls further down.
  const { detail, course } = model
  const { lengthUnit, currentSpeedUnit } = userSettings.current
  return (
    <header className={styles.header}>
      <div className={styles.day}>
        <div className={styles.moment}>
          <CalendarDays />
          <span>{model.dayText}</span>
          {model.lunarText || '农历--'}
          <span>时间 {model.shownTime}</span>
          <TermIcon term="tideHeight" />
        </div>
        <strong className={styles.range}>{model.tideRangeOn(model.selectedDate)}</strong>
      </div>
      {detail ? (
        <>
          <div className={styles.height}>
            <ValueWithUnit
              className={styles.figure}
              value={waterHeights.figure(model.shownHeight, lengthUnit)}
              unit={waterHeights.label(lengthUnit)}
            />
            {detail.isEstimated && <PillTag>估算</PillTag>}
          </div>
          <div className={styles.below}>
            {model.isToday ? (
              <>
                <Change model={model} />
                <NextTurn turn={course?.nextTurn(model.shownHour)} unit={lengthUnit} />
              </>
            ) : (
              <Extremes extremes={course?.extremes} unit={lengthUnit} />
            )}
          </div>
        </>
      ) : (
        <div className={styles.blank} />
      )}
      <div className={styles.speed}>
        流速
        <span>
          <ValueWithUnit {...currentSpeeds.amount(model.shownSpeed, currentSpeedUnit)} />
          <TermIcon term="currentSpeed" />
        </span>
      </div>
    </header>
  )
})

/** Metres; less would be written as no change at all. */
const leastChange = 0.005

/** Where the water is going, and how far it has come. */
const Change = observer(({ model }: { model: TideDetailModel }) => {
  const { heightChange: change, comparedWith, course, shownHour } = model
  // False means falling and undefined means that the course cannot tell, so the check below must
  // compare with undefined: a plain falsy test would hide the falling tide.
  const rising = course?.isRising(shownHour)
  if (rising === undefined) return null
  return (
    <span className={`${styles.pill} ${rising ? styles.rising : styles.falling}`}>
      {rising ? <ArrowUpRight /> : <ArrowDownRight />}
      {rising ? '涨潮' : '退潮'}
      {change !== undefined &&
        Math.abs(change) >= leastChange &&
        ` ${waterHeights.change(change, userSettings.current.lengthUnit)} · 较${comparedWith.name}`}
    </span>
  )
})

/** How far the water still goes, and until when. */
function NextTurn({ turn, unit }: { turn?: TideTurn; unit: Units['lengthUnit'] }) {
  if (!turn) return null
  const { hour, height, isHigh } = turn
  // The next turn may be tomorrow's, with an hour beyond 24. The remainder turns 24.84 into 0.84,
  // about 50 minutes past midnight.
  const text = `${hourText(hour % 24)}${isHigh ? '满潮' : '干潮'} ${waterHeights.text(height, unit)}`
  return <span className={styles.next}>{text}</span>
}

function Extremes({ extremes, unit }: { extremes: TideCourse['extremes']; unit: Units['lengthUnit'] }) {
  // A course whose line has no points has no extremes.
  if (!extremes) return null
  const write = ({ y }: XY) => waterHeights.text(y, unit)
  return `最高 ${write(extremes.highest)}  最低 ${write(extremes.lowest)}`
}
