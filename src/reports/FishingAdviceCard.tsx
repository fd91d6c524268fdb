/*
 * Shows the advice of a report as one card of titled sections. Each part of the advice may be
 * missing and then leaves no trace, while the notice that the text was made by AI stands there
 * whatever the advice holds. Plain parts are spread straight into a section; bite windows and gear
 * add rows of their own.
 */
import type { ReactNode } from 'react'
import { SoftCard } from '../common/controls/cards'
import type { FishingAdviceData } from './analysisReport'
import styles from './FishingAdviceCard.module.css'

export function FishingAdviceCard({ advice }: { advice: FishingAdviceData }) {
  const { outlook, biteWindows, technique, bait, gear, risks, signature } = advice
  return (
    <SoftCard className={styles.card}>
      {outlook && <Section {...outlook} />}
      {biteWindows && (
        <Section title={biteWindows.title}>
          {biteWindows.periods.map(({ time, reason }) => (
            <div key={time} className={styles.period}>
              <strong>{time}</strong>
              <span>{reason}</span>
            </div>
          ))}
          {biteWindows.comment && <em>{biteWindows.comment}</em>}
        </Section>
      )}
      {technique && <Section {...technique} />}
      {bait && <Section {...bait} />}
      {gear && (
        <Section title={gear.title} content={gear.content}>
          {gear.details.map(({ itemType, recommendation, reason }) => (
            <p key={itemType} className={styles.item}>
              {itemType && `${itemType}: `}
              <strong>{recommendation}</strong>
              {reason && ` (${reason})`}
            </p>
          ))}
        </Section>
      )}
      {risks && <Section {...risks} />}
      {signature && <p className={styles.signature}>{signature}</p>}
      <p className={styles.notice}>本内容由AI生成，仅供参考</p>
    </SoftCard>
  )
}

/**
 * Text comes first and the rows below it, so gear can show both its summary and its details. The
 * title is drawn even without either, which is why callers check that a part exists before they
 * use this.
 */
function Section({ title, content, children }: { title: string; content?: string; children?: ReactNode }) {
  return (
    <section className={styles.section}>
      <h3>{title}</h3>
      {content && <p>{content}</p>}
      {children}
    </section>
  )
}
