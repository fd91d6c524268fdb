/*
 * Sets a light bulb badge beside a heading and one paragraph; both come from the caller, and the
 * card keeps no state.
 */
import { Lightbulb } from 'lucide-react'
import { SoftCard } from '../common/controls/cards'
import styles from './AdviceCard.module.css'

export function AdviceCard({ title, text }: { title: string; text: string }) {
  return (
    <SoftCard className={styles.card}>
      <span className={styles.badge}>
        <Lightbulb />
      </span>
      <div>
        <h2>{title}</h2>
        <p>{text}</p>
      </div>
    </SoftCard>
  )
}
