/*
 * Shows up to four life indices as cards, in the order in which they come. The key of an entry
 * finds its icon, colour and fixed explanation in the table of badges; its description and index
 * yield the advice, the level text and the length of the bar.
 */
import { Car, Leaf, type LucideIcon, Shirt, Smile, Sun, Thermometer } from 'lucide-react'
import type { CSSProperties } from 'react'
import { clamp } from '../../base/numbers'
import { number } from '../../base/readers'
import { CardHeading, SoftCard } from '../../common/controls/cards'
import { ShareBar } from '../../common/drawings/ShareBar'
import { dash } from '../../common/format'
import { lifeIndexAdvice, lifeIndexLevelText, noCarWash } from '../verdicts'
import styles from './LifeIndices.module.css'
import type { LifeIndexEntry } from './weatherSnapshot'

interface Badge {
  icon: LucideIcon
  colour: string
  explanation: string
}

/**
 * Looked up by the entry's key, so these names must match those that the snapshot gives. Any other
 * key falls back to the comfort badge.
 */
const badges: Record<string, Badge> = {
  dressing: { icon: Shirt, colour: '#b35a2a', explanation: '建议按体感温度灵活增减衣物，早晚注意保暖。' },
  ultraviolet: {
    icon: Sun,
    colour: '#e08a00',
    explanation: '紫外线强度会影响户外活动体验，外出请留意防晒。',
  },
  coldRisk: {
    icon: Thermometer,
    colour: '#d14343',
    explanation: '昼夜温差较大时更容易着凉，注意衣物与作息调节。',
  },
  carWashing: { icon: Car, colour: '#2c8b75', explanation: '结合降水和路面情况安排洗车，可保持更佳车况。' },
}
const comfort: Badge = {
  icon: Smile,
  colour: '#2d7ff9',
  explanation: '综合体感指数，帮助你安排今天的出行与活动。',
}

/** A share up to 1, else a level of five or of ten; half a bar when it isn't a number. */
function lifeIndexProgress(index: string): number {
  // A level of 3 fills 3/5 = 0.6 of the bar, a level of 8 fills 8/10 = 0.8. A 12 would give 1.2
  // and is cut to 1, and a negative level is cut to 0.
  const level = number(index) ?? 0.5
  return clamp(level <= 1 ? level : level <= 5 ? level / 5 : level / 10, 0, 1)
}

export function LifeIndices({ entries }: { entries: LifeIndexEntry[] }) {
  if (entries.length === 0) return null
  return (
    <section>
      <CardHeading icon={Leaf} title="生活指数" />
      <div className={styles.grid}>
        {entries.slice(0, 4).map(entry => (
          <LifeIndexCard key={entry.key} entry={entry} />
        ))}
      </div>
    </section>
  )
}

function LifeIndexCard({ entry: { key, label, desc, index } }: { entry: LifeIndexEntry }) {
  const { icon: Icon, colour: usual, explanation } = badges[key] ?? comfort
  // Compared with the noCarWash constant below, so the advice must stay exactly as lifeIndexAdvice
  // returns it.
  const advice = lifeIndexAdvice(key, desc)
  // The others' colours warn, or say nothing; this green would praise the day.
  const colour = advice === noCarWash ? 'var(--text-muted)' : usual
  // The same colour goes to the stylesheet as a variable and to the bar as a property, so the two
  // change together.
  return (
    <SoftCard className={styles.tile} style={{ '--accent-colour': colour } as CSSProperties}>
      <h3 className={styles.name}>
        <Icon />
        {label}指数
      </h3>
      <p className={styles.level}>{desc || dash}</p>
      <p className={styles.explanation}>{explanation}</p>
      <div className={styles.verdict}>
        <span className={styles.advice}>{advice}</span>
        {lifeIndexLevelText(desc, index)}
      </div>
      <ShareBar share={lifeIndexProgress(index)} colour={colour} />
    </SoftCard>
  )
}
