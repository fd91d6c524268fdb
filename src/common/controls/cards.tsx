import { Info } from 'lucide-react'
import type { ComponentType, ReactNode } from 'react'
import styles from './cards.module.css'
import { showInfo } from './dialogs'

type Icon = ComponentType<{ className?: string }>

export function IconTitledCard({
  icon: CardIcon,
  title,
  trailing,
  children,
}: {
  icon: Icon
  title: string
  trailing?: ReactNode
  children: ReactNode
}) {
  return (
    <section className={styles.card}>
      <h2 className={styles.cardTitle}>
        <CardIcon className={styles.cardIcon} />
        <span>{title}</span>
        {trailing && <span className={styles.trailing}>{trailing}</span>}
      </h2>
      {children}
    </section>
  )
}

/** The white card of most panels; a caller's class may give it other spacing or colours. */
export function SoftCard({ children, className = '' }: { children: ReactNode; className?: string }) {
  return <section className={`${styles.soft} ${className}`}>{children}</section>
}

export function LabelValueRow({ label, value }: { label: string; value: ReactNode }) {
  return (
    <div className={styles.row}>
      <span className={styles.label}>{label}</span>
      <span className={styles.value}>{value}</span>
    </div>
  )
}

export function PillTag({ children }: { children: ReactNode }) {
  return <span className={styles.pill}>{children}</span>
}

export function CaptionLabel({ children }: { children: ReactNode }) {
  return <span className={styles.caption}>{children}</span>
}

/** A word with an information sign: a tap explains it. */
export function InfoChip({
  label,
  explanation,
  title = label,
}: {
  label: string
  explanation: string
  title?: string
}) {
  return (
    <button type="button" className={styles.info} onClick={() => showInfo(title, explanation)}>
      {label}
      <Info />
    </button>
  )
}

/** Groups cards or rows with even gaps between them. */
export function Spaced({ children, gap = 10 }: { children: ReactNode; gap?: number }) {
  return (
    <div className={styles.spaced} style={{ gap: `${gap / 100}rem` }}>
      {children}
    </div>
  )
}
