/*
 * A labelled field that shows its value and opens a list of choices. Only whether the menu is open
 * is kept here; the value belongs to the parent, which hears of a choice through `onChosen` and
 * has to pass the new value back.
 */
import { Check, ChevronDown } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useBackKey } from '../../common/popups/useBackKey'
import styles from './ChoiceField.module.css'

/**
 * Choices serve as React keys and are compared with `===`, so each may occur only once.
 */
interface ChoiceFieldProps<T extends string | number> {
  label: string
  value: T
  choices: readonly T[]
  textOf?: (choice: T) => string
  onChosen: (choice: T) => void
}

/** A field whose menu opens below it, as wide as the field. */
export function ChoiceField<T extends string | number>(props: ChoiceFieldProps<T>) {
  const { label, value, choices, textOf = String, onChosen } = props
  const [open, setOpen] = useState(false)
  const menu = useRef<HTMLDivElement>(null)
  // While the menu is open, the back key closes it.
  useBackKey(open, () => setOpen(false))
  // The menu may reach below the screen.
  useEffect(() => {
    // 'nearest' scrolls just as far as needed, and not at all when the menu is already in view.
    if (open) menu.current?.scrollIntoView({ block: 'nearest' })
  }, [open])
  return (
    <div className={styles.field}>
      <h2>{label}</h2>
      <button
        type="button"
        className={styles.value}
        aria-label={label}
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        {textOf(value)}
        <ChevronDown />
      </button>
      {open && (
        <>
          <button type="button" className={styles.outside} aria-label="关闭" onClick={() => setOpen(false)} />
          <div ref={menu} className={styles.menu} role="listbox">
            {choices.map(choice => (
              <Choice
                key={choice}
                text={textOf(choice)}
                selected={choice === value}
                onClick={() => {
                  // Closes first, then reports. Choosing the current value again is reported as
                  // well.
                  setOpen(false)
                  onChosen(choice)
                }}
              />
            ))}
          </div>
        </>
      )}
    </div>
  )
}

function Choice({ text, selected, onClick }: { text: string; selected: boolean; onClick: () => void }) {
  const row = useRef<HTMLButtonElement>(null)
  // Rows exist only while the menu is open, so this runs at each opening and brings the current
  // choice into view in a long list. React runs it before the effect of the field around it, which
  // then scrolls to the menu.
  useEffect(() => {
    if (selected) row.current?.scrollIntoView({ block: 'nearest' })
  }, [selected])
  return (
    <button
      ref={row}
      type="button"
      role="option"
      aria-selected={selected}
      className={styles.choice}
      onClick={onClick}
    >
      {text}
      {selected && <Check />}
    </button>
  )
}
