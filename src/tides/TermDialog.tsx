/*
 * Puts an info button beside a value and opens a panel with the explanation on a tap. The button
 * is given only a key; its spoken label, the heading and the text all come from `terms`.
 */
import { Info, X } from 'lucide-react'
import { showPanel } from '../common/popups/dialogs'
import styles from './TermDialog.module.css'
import { type Term, type TideTermKey, terms } from './terms'

/** A tap explains the value beside it. */
export const TermIcon = ({ term }: { term: TideTermKey }) => (
  <button
    type="button"
    className={styles.icon}
    aria-label={`什么是${terms[term].title}`}
    onClick={() => showTerm(terms[term])}
  >
    <Info />
  </button>
)

const showTerm = ({ title, text }: Term) =>
  showPanel(close => (
    <>
      <header className={styles.title}>
        <h2>{title}</h2>
        <button type="button" aria-label="关闭" onClick={() => close()}>
          <X />
        </button>
      </header>
      <p className={styles.text}>{text}</p>
    </>
  ))
