/*
 * Shows the model's assessment of the spot, under a title that names today only when the chosen
 * day is today.
 */
import { Lightbulb } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import styles from './SpotAssessment.module.css'
import type { TideDetailModel } from './TideDetailModel'

export const SpotAssessment = observer(({ model }: { model: TideDetailModel }) => {
  // Nothing is drawn, not even the empty card, until the detail is there.
  if (!model.detail) return null
  return (
    <section className={styles.card}>
      <span className={styles.badge}>
        <Lightbulb />
      </span>
      <div>
        <h2>{model.isToday ? '今日钓点评估' : '钓点评估'}</h2>
        <p>{model.assessment}</p>
      </div>
    </section>
  )
})
