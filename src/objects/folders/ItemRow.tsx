import { Fragment, type ReactNode } from 'react'
import styles from './ItemRow.module.css'

interface ItemRowProps {
  icon: ReactNode
  title: string
  /** Lines in small letters. */
  details?: readonly string[]
  onOpen: () => void
  /** Of a row that is selected, not opened. */
  selected?: boolean
  disabled?: boolean
  /** Buttons at the right. */
  children?: ReactNode
}

/** A folder, or one thing that lies in it. */
export const ItemRow = ({
  icon,
  title,
  details = [],
  onOpen,
  selected,
  disabled,
  children,
}: ItemRowProps) => (
  <div className={styles.row}>
    <button
      type="button"
      className={styles.open}
      aria-pressed={selected}
      disabled={disabled}
      onClick={onOpen}
    >
      <span className={styles.icon}>{icon}</span>
      <span className={styles.texts}>
        <strong>{title}</strong>
        {details.map(line => (
          <span key={line}>
            <WholeWords text={line} />
          </span>
        ))}
      </span>
    </button>
    {children}
  </div>
)

/** Breaks lines at spaces only, and not at the hyphens of a date. */
const WholeWords = ({ text }: { text: string }) =>
  text.split(' ').map((word, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: words have no other place than theirs
    <Fragment key={index}>
      {index > 0 && ' '}
      <span className={styles.word}>{word}</span>
    </Fragment>
  ))

interface RowButtonProps {
  label: string
  on?: boolean
  onTap: () => void
  children: ReactNode
}

export const RowButton = ({ label, on, onTap, children }: RowButtonProps) => (
  <button
    type="button"
    className={`${styles.button} ${on ? styles.on : ''}`}
    aria-label={label}
    title={label}
    onClick={onTap}
  >
    {children}
  </button>
)
