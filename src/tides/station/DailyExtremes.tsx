/*
 * Shows the high and low waters of the chosen day as a grid of tiles. The turns come from the
 * model's course: without a course there are blank tiles, and a course without turns gives a line
 * of text instead. Heights are converted to the user's unit only when a tile is drawn.
 */
import { Waves } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { hourText } from '../../common/hourWindow'
import { waterHeights } from '../../common/units'
import { userSettings } from '../../store/userSettings'
import { TermIcon } from '../TermDialog'
import styles from './DailyExtremes.module.css'
import type { TideTurn } from './TideCourse'
import type { TideDetailModel } from './TideDetailModel'

/**
 * The title speaks of an estimate only once a detail says so; until then it is the plain one.
 */
export const DailyExtremes = observer(({ model }: { model: TideDetailModel }) => (
  <SoftCard
    className={styles.card}
    icon={Waves}
    title={model.detail?.isEstimated ? '每日潮汐极值（估算）' : '每日潮汐极值'}
    trailing={`${model.dayText} ${model.lunarText}`}
  >
    {model.course ? <Tiles turns={model.course.turns} /> : <Placeholder />}
  </SoftCard>
))

function Tiles({ turns }: { turns: TideTurn[] }) {
  // Must come before the grid, since repeat(0, 1fr) is not valid CSS.
  if (turns.length === 0) return <p className={styles.empty}>暂无潮汐极值数据</p>
  // Up to three turns share one row; four make two rows of two.
  const columns = turns.length > 3 ? 2 : turns.length
  return (
    <div className={styles.tiles} style={{ gridTemplateColumns: `repeat(${columns}, 1fr)` }}>
      {turns.map((turn, i) => (
        <Tile
          key={turn.hour}
          turn={turn}
          later={turns.slice(0, i).some(each => each.isHigh === turn.isHigh)}
        />
      ))}
    </div>
  )
}

/** The second high or low water of a day has a paler dot. */
const Tile = observer(({ turn, later }: { turn: TideTurn; later: boolean }) => {
  // For high, low, high, low the last two tiles get later, as a turn of the same kind stands
  // before them.
  const { isHigh, hour, height } = turn
  return (
    <div className={styles.tile}>
      <div className={styles.kind}>
        <i className={`${isHigh ? styles.high : styles.low} ${later ? styles.later : ''}`} />
        {isHigh ? '满潮' : '干潮'}
        <TermIcon term={isHigh ? 'highTide' : 'lowTide'} />
      </div>
      <div className={styles.time}>{hourText(hour)}</div>
      <div className={styles.height}>
        潮高
        <span>
          <ValueWithUnit {...waterHeights.amount(height, userSettings.current.lengthUnit)} />
          <TermIcon term="tideHeight" />
        </span>
      </div>
    </div>
  )
})

/**
 * Two blanks in the same grid hold the place of the tiles until there is a course.
 */
const Placeholder = () => (
  <div className={styles.tiles} style={{ gridTemplateColumns: '1fr 1fr' }}>
    <div className={styles.blank} />
    <div className={styles.blank} />
  </div>
)
