/*
 * Draws the totals above the diary: a line with the phone's place, then a button for each figure
 * that totalsOf makes. Without home, totalsOf still gives its entries with values missing, so the
 * buttons stand from the start and CountUpNumber puts a dash in them. A press hands the pressed
 * total to the page.
 */
import { observer } from 'mobx-react-lite'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { currentLocation } from '../../location/currentLocation'
import styles from './CatchTotals.module.css'
import { CountUpNumber } from './CountUpNumber'
import { type CatchHome, type CatchTotal, totalsOf } from './catchHome'
import { placeLine } from './placeLine'

interface Props {
  /** Missing while it is on its way. */
  home?: CatchHome
  /**
   * Gets the whole total, as the model looks at its value before it opens anything.
   */
  onOpen: (total: CatchTotal) => void
}

/** The four figures, as a radar shows them. Its rings are drawn behind the page. */
export const CatchTotals = observer(({ home, onOpen }: Props) => (
  <section className={styles.totals}>
    <p className={styles.status} aria-hidden>
      <span>SYSTEM_STATUS: ACTIVE</span>
      <b>[[ CATCH_DATABASE_V2.0 ]]</b>
      <span>COORD: {placeLine(currentLocation.exactPosition && currentLocation.fix?.wgs84)}</span>
    </p>
    <div className={styles.grid}>
      {totalsOf(home).map(total => (
        <button key={total.kind} type="button" className={styles[total.kind]} onClick={() => onOpen(total)}>
          <ValueWithUnit
            className={styles.value}
            value={<CountUpNumber value={total.value} decimals={total.decimals} />}
            unit={total.unit}
          />
          <small>{`// ${total.label}`}</small>
        </button>
      ))}
    </div>
  </section>
))
