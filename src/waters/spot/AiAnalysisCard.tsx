/*
 * Shows a spot's score for the day, the factors behind it as bars, and the written advice if there
 * is any. The table of factors ties each score in `SpotAdvice` to its name, icon and colour, and
 * the card draws a row for each one that has points. A missing total shows as a dash.
 */
import { CloudSun, History, Mountain, Sparkles } from 'lucide-react'
import { clamp } from '../../base/numbers'
import { SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { dash } from '../../common/format'
import styles from './AiAnalysisCard.module.css'
import type { SpotAdvice } from './spotDetail'

/** The points at which a factor's bar is full. */
const most = 33

/**
 * The order here is the order of the rows. `as const` keeps the keys literal, so that
 * `advice[key]` is checked against `SpotAdvice`.
 */
const factors = [
  { key: 'weatherScore', name: '天气条件', Icon: CloudSun, colour: '#2d75e3' },
  { key: 'terrainScore', name: '地形条件', Icon: Mountain, colour: '#ff8c04' },
  { key: 'historyScore', name: '历史条件', Icon: History, colour: '#8651ff' },
] as const

/** How good the spot is today, and what that comes from. */
export const AiAnalysisCard = ({ advice }: { advice: SpotAdvice }) => {
  // Leaves out factors without points but keeps those with 0, whose bar is empty. 20 points fill
  // 20 / 33, about 61% of the bar; from 33 on it is full, while the number beside it still shows
  // the real points.
  const rated = factors.flatMap(({ key, ...factor }) => {
    const points = advice[key]
    return points === undefined ? [] : [{ ...factor, points }]
  })
  return (
    <SoftCard className={styles.card}>
      <header className={styles.score}>
        <Sparkles />
        <h2>今日推荐指数</h2>
        <ValueWithUnit className={styles.total} value={advice.score?.toFixed(0) ?? dash} unit="分" />
      </header>
      {rated.length > 0 && (
        <ul className={styles.factors}>
          {rated.map(({ name, Icon, colour, points }) => (
            <li key={name} style={{ color: colour }}>
              <Icon />
              <span className={styles.name}>{name}</span>
              <span className={styles.bar}>
                <i style={{ width: `${clamp(points / most, 0, 1) * 100}%` }} />
              </span>
              <ValueWithUnit className={styles.points} value={`+${points.toFixed(0)}`} unit="分" />
            </li>
          ))}
        </ul>
      )}
      {advice.aiAdvice && (
        <>
          <h3>AI建议</h3>
          <p className={styles.advice}>{advice.aiAdvice}</p>
        </>
      )}
    </SoftCard>
  )
}
