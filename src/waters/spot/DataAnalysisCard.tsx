import { observer } from 'mobx-react-lite'
import { useMemo } from 'react'
import { hourOf } from '../../base/chinaTime'
import { SoftCard } from '../../common/controls/cards'
import { dash } from '../../common/format'
import { isOver, overText } from '../../common/hourWindow'
import { runningTime } from '../../common/minuteClock'
import { CountChart } from '../area/CountChart'
import styles from './DataAnalysisCard.module.css'
import type { SpotFigures } from './spotDetail'

const winds = [
  { name: '东北风', grade: '最好', look: styles.excellent },
  { name: '西南', grade: '较差', look: styles.poor },
  { name: '东南/西北', grade: '一般', look: styles.normal },
]

/** When to go, with which wind, and how it went lately. */
export const DataAnalysisCard = observer(({ figures }: { figures: SpotFigures }) => {
  const hour = hourOf(runningTime())
  return (
    <SoftCard title="数据分析" className={styles.card}>
      {figures.goldenWindows.length > 0 && (
        <>
          <h3>最佳出钓时间</h3>
          <ul className={styles.hours}>
            {figures.goldenWindows.map(window => {
              const over = isOver(window, hour)
              return (
                <li key={window.start} data-over={over}>
                  {window.start ?? dash}-{window.end ?? dash}点{over && ` ${overText}`}
                </li>
              )
            })}
          </ul>
        </>
      )}
      <h3>风向影响</h3>
      <ul className={styles.winds}>
        {winds.map(({ name, grade, look }) => (
          <li key={name} className={look}>
            {name}
            <b>{grade}</b>
          </li>
        ))}
      </ul>
      {figures.catchDays.some(({ count }) => count >= 1) && <CatchDays days={figures.catchDays} />}
    </SoftCard>
  )
})

function CatchDays({ days }: { days: SpotFigures['catchDays'] }) {
  // "2026-03-14" becomes "03-14".
  const points = useMemo(
    () => days.map(({ date, count }) => ({ label: date.length < 10 ? date : date.slice(5, 10), count })),
    [days],
  )
  return (
    <>
      <h3>近30天上鱼记录</h3>
      <div className={styles.chart}>
        <CountChart points={points} />
      </div>
    </>
  )
}
