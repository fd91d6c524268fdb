import { Waves } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../../common/controls/cards'
import { TermIcon } from '../TermDialog'
import styles from './DailyExtremes.module.css'
import type { TideDetailModel } from './TideDetailModel'
import type { TideExtremeRow } from './tideReadings'

export const DailyExtremes = observer(({ model }: { model: TideDetailModel }) => (
  <SoftCard icon={Waves} title="每日潮汐极值" trailing={model.lunarText}>
    {model.detail ? <Tiles rows={model.extremeRows} /> : <Placeholder />}
  </SoftCard>
))

function Tiles({ rows }: { rows: TideExtremeRow[] }) {
  if (rows.length === 0) return <p className={styles.empty}>暂无潮汐极值数据</p>
  const columns = rows.length > 3 ? 2 : rows.length
  return (
    <div className={styles.tiles} style={{ gridTemplateColumns: `repeat(${columns}, 1fr)` }}>
      {rows.map((row, i) => (
        <Tile key={row.time} row={row} later={rows.slice(0, i).some(each => each.isHigh === row.isHigh)} />
      ))}
    </div>
  )
}

/** The second high or low water of a day has a paler dot. */
function Tile({ row, later }: { row: TideExtremeRow; later: boolean }) {
  const { isHigh, time, heightText } = row
  return (
    <div className={styles.tile}>
      <div className={styles.kind}>
        <i className={`${isHigh ? styles.high : styles.low} ${later ? styles.later : ''}`} />
        {isHigh ? '满潮' : '干潮'}
        <TermIcon term={isHigh ? 'highTide' : 'lowTide'} />
      </div>
      <div className={styles.time}>{time}</div>
      <div className={styles.height}>
        潮高 {heightText}m
        <TermIcon term="tideHeight" />
      </div>
    </div>
  )
}

const Placeholder = () => (
  <div className={styles.tiles} style={{ gridTemplateColumns: '1fr 1fr' }}>
    <div className={styles.blank} />
    <div className={styles.blank} />
  </div>
)
