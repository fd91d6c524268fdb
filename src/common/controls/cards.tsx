import { ChevronRight, Info } from 'lucide-react'
import type { ComponentType, CSSProperties, ReactNode, Ref } from 'react'
import { showInfo } from '../popups/dialogs'
import styles from './cards.module.css'

type Icon = ComponentType<{ className?: string }>

interface HeadingProps {
  icon?: Icon
  title: string
  /** Stands at the end of the line. */
  trailing?: ReactNode
}

/** Heads a card, or a row of cards. */
export const CardHeading = ({ icon: HeadingIcon, title, trailing }: HeadingProps) => (
  <h2 className={styles.heading}>
    {HeadingIcon && <HeadingIcon className={styles.headingIcon} />}
    <span>{title}</span>
    {trailing && <span className={styles.trailing}>{trailing}</span>}
  </h2>
)

/** At the end of a heading: opens the whole list of which the card shows a part. */
export const HeadingLink = ({ children, onClick }: { children: ReactNode; onClick: () => void }) => (
  <button type="button" className={styles.link} onClick={onClick}>
    {children}
    <ChevronRight />
  </button>
)

/** Heads what follows on a page: cards, rows or tiles. */
export const SectionHeading = ({ title, subtitle }: { title: string; subtitle?: string }) => (
  <header className={styles.section}>
    <h2>{title}</h2>
    {subtitle && <p>{subtitle}</p>}
  </header>
)

interface SoftCardProps extends Partial<HeadingProps> {
  children: ReactNode
  className?: string
  style?: CSSProperties
  /** Makes all of the card a button. */
  onClick?: () => void
}

/** The white card of most panels; a caller's class may give it other spacing or colours. */
export function SoftCard({ children, className = '', style, onClick, title, ...heading }: SoftCardProps) {
  const look = { className: `${styles.soft} ${className}`, style }
  const content = (
    <>
      {title && <CardHeading title={title} {...heading} />}
      {children}
    </>
  )
  if (!onClick) return <section {...look}>{content}</section>
  return (
    <button type="button" {...look} onClick={onClick}>
      {content}
    </button>
  )
}

interface CardColumnProps {
  children: ReactNode
  /** Takes no touch while a form is being sent: later changes would be lost. */
  resting?: boolean
}

/** The cards of a page, one below the other. */
export const CardColumn = ({ children, resting }: CardColumnProps) => (
  <div className={styles.column} inert={resting}>
    {children}
  </div>
)

/** Within the column: cards side by side, which scroll from one edge of the screen to the other. */
export const CardRow = ({ children, ref }: { children: ReactNode; ref?: Ref<HTMLDivElement> }) => (
  <div className={styles.cardRow} ref={ref}>
    {children}
  </div>
)

export function LabelValueRow({ label, value }: { label: string; value: ReactNode }) {
  return (
    <div className={styles.row}>
      <span className={styles.label}>{label}</span>
      <span className={styles.value}>{value}</span>
    </div>
  )
}

export function PillTag({ children, warns }: { children: ReactNode; warns?: boolean }) {
  return <span className={`${styles.pill} ${warns ? styles.warning : ''}`}>{children}</span>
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
