import { ArrowDownRight, ArrowUpRight, CalendarDays } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../../common/controls/cards'
import { dash } from '../../common/format'
import { type UserSettings, userSettings } from '../../store/userSettings'
import { TermIcon } from '../TermDialog'
import { SelectedHour } from './SelectedHour'
import styles from './TideCard.module.css'
import { TideChart } from './TideChart'
import type { TideDetailModel } from './TideDetailModel'
import { clockOf, heightRange } from './tideReadings'
import { formatHeightChange, formatTideHeight, tideHeightParts } from './tideUnits'

export const TideCard = observer(({ model }: { model: TideDetailModel }) => (
  <SoftCard>
    <Header model={model} />
    <TideChart model={model} />
    <SelectedHour model={model} />
  </SoftCard>
))

const Header = observer(({ model }: { model: TideDetailModel }) => {
  const { selectedHour, detail } = model
  const speed = selectedHour?.speed
  return (
    <header className={styles.header}>
      <div className={styles.moment}>
        <CalendarDays />
        {model.lunarText || '农历--'}
        <span>时间 {clockOf(selectedHour?.dateTime)}</span>
        <TermIcon term="tideHeight" />
      </div>
      <strong className={styles.range}>{model.tideRange}</strong>
      {!detail ? (
        <div className={styles.blank} />
      ) : model.isToday ? (
        <Now model={model} />
      ) : (
        <Day model={model} />
      )}
      <div className={styles.speed}>
        流速
        <span>
          {speed === undefined ? dash : `${(speed / 100).toFixed(2)} m/s`}
          <TermIcon term="currentSpeed" />
        </span>
      </div>
    </header>
  )
})

/** The height of the chosen hour, and how it changed within an hour. */
const Now = observer(({ model }: { model: TideDetailModel }) => {
  const { lengthUnit } = userSettings.current
  const change = model.heightChangeMetres
  return (
    <>
      <Figure metres={model.currentHeightMetres} unit={lengthUnit} />
      <div className={styles.below}>
        {change !== undefined && (
          <span className={`${styles.pill} ${change < 0 ? styles.falling : styles.rising}`}>
            {change < 0 ? <ArrowDownRight /> : <ArrowUpRight />}
            {formatHeightChange(change, lengthUnit)} · 较1小时前
          </span>
        )}
      </div>
    </>
  )
})

/** What another day's tides reach. */
const Day = observer(({ model }: { model: TideDetailModel }) => {
  const { lengthUnit } = userSettings.current
  const range = heightRange(model.hours)
  return (
    <>
      <Figure metres={range?.highest} unit={lengthUnit} />
      <div className={styles.below}>
        {range &&
          `最高 ${formatTideHeight(range.highest, lengthUnit)}  最低 ${formatTideHeight(range.lowest, lengthUnit)}`}
      </div>
    </>
  )
})

function Figure({ metres, unit }: { metres?: number; unit: UserSettings['lengthUnit'] }) {
  const { figure, label } = tideHeightParts(metres, unit)
  return (
    <p className={styles.figure}>
      {figure} <small>{label}</small>
    </p>
  )
}
