/*
 * Offers a station's periods as chips and moves the given history to the one tapped.
 */
import { observer } from 'mobx-react-lite'
import { ChoiceChip } from '../../common/controls/ChoiceChip'
import type { LoadState } from '../../common/loading/LoadState'
import type { StationPeriod } from './api'
import styles from './PeriodChips.module.css'

/** How far back a station's curve goes. */
export const yearDays = 365
/**
 * Shared by the models as opening period and by the pages as first chip.
 */
export const firstDays = 7

interface Props {
  history: LoadState<unknown, StationPeriod>
  station: string
  /** By number of days. */
  periods: { days: number; label: string }[]
}

/**
 * The history's subject is station and days together, so a tap must pass the station's id along
 * with the new days.
 */
export const PeriodChips = observer(({ history, station, periods }: Props) => (
  <div className={styles.row}>
    {periods.map(({ days, label }) => (
      <ChoiceChip
        key={days}
        chosen={history.chosen?.days === days}
        onChoose={() => history.moveTo({ id: station, days })}
      >
        {label}
      </ChoiceChip>
    ))}
  </div>
))
