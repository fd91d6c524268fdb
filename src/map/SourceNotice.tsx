import styles from './SourceNotice.module.css'

/** Whose map it is, or its approval number. */
export function SourceNotice({ text, bottom }: { text?: string; bottom?: string }) {
  if (!text) return null
  return (
    <span className={styles.notice} style={{ bottom }}>
      {text}
    </span>
  )
}
