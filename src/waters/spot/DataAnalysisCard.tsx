/*
 * Shows a spot's best hours and a chart of its recent catches, each part only if it has something
 * to tell. Windows that have passed by the running clock stay in the list but are marked as over.
 */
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

/** When to go, and how it went lately. */
export const DataAnalysisCard = observer(({ figures }: { figures: SpotFigures }) => {
  const hour = hourOf(runningTime())
  // Days may all be listed with a count of 0; that is no catch, and the chart is then left out.
  const hasCatches = figures.catchDays.some(({ count }) => count >= 1)
  if (figures.goldenWindows.length === 0 && !hasCatches) return null
  return (
    <SoftCard title="数据分析" className={styles.card}>
      {figures.goldenWindows.length > 0 && (
        <>
          <h3>最佳出钓时间</h3>
          <ul className={styles.hours}>
            {figures.goldenWindows.map(window => {
              // `over` sets both the attribute for the style sheet and the words after the hours.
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
      {hasCatches && <CatchDays days={figures.catchDays} />}
    </SoftCard>
  )
})

/**
 * Dates shorter than ten characters are kept whole, since cutting off the first five would spoil
 * them. The memo hands the chart the same array until `days` changes.
 */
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
