import { Dialog } from 'antd-mobile'
import { Info, X } from 'lucide-react'
import { holdBackKey } from '../platform/backKey'
import styles from './TermDialog.module.css'
import { type Term, type TideTermKey, terms } from './terms'

/** A tap explains the value beside it. */
export function TermIcon({ term, size = 12 }: { term: TideTermKey; size?: number }) {
  const side = `calc(${size / 100}rem * var(--font-scale))`
  return (
    <button
      type="button"
      className={styles.icon}
      aria-label={`什么是${terms[term].title}`}
      onClick={event => {
        event.stopPropagation()
        showTerm(terms[term])
      }}
    >
      <Info style={{ width: side, height: side }} />
    </button>
  )
}

function showTerm({ title, text }: Term) {
  const close = () => dialog.close()
  const dialog = Dialog.show({
    bodyClassName: styles.dialog,
    closeOnMaskClick: true,
    onClose: () => releaseBack(),
    content: (
      <>
        <header className={styles.title}>
          <h2>{title}</h2>
          <button type="button" aria-label="关闭" onClick={close}>
            <X />
          </button>
        </header>
        <p className={styles.text}>{text}</p>
      </>
    ),
  })
  const releaseBack = holdBackKey(close)
}
