import { type CSSProperties, type ReactNode, type Ref, useRef, useState } from 'react'
import styles from './AppTextField.module.css'

interface AppTextFieldProps {
  value: string
  /** Gets finished text only: not the syllables that an input method still composes. */
  onChanged?: (text: string) => void
  onSubmitted?: (text: string) => void
  hintText?: string
  maxLength?: number
  /** Draws how many characters of the limit are used. */
  showCounter?: boolean
  multiline?: boolean
  rows?: number
  inputMode?: 'text' | 'numeric' | 'decimal' | 'tel' | 'url' | 'search'
  autoFocus?: boolean
  disabled?: boolean
  leading?: ReactNode
  trailing?: ReactNode
  /** Plain: no frame of its own, for a field inside a row. */
  plain?: boolean
  className?: string
  style?: CSSProperties
  label?: string
  ref?: Ref<HTMLInputElement & HTMLTextAreaElement>
}

/** Else the browser would scroll to the field while its page still slides in. */
const takeFocus = (field: HTMLElement | null) => field?.focus({ preventScroll: true })

/** The one text input of forms and search boxes. */
export function AppTextField(props: AppTextFieldProps) {
  const { value, onChanged, onSubmitted, hintText, maxLength, showCounter, multiline, rows = 3 } = props
  const [composing, setComposing] = useState<string>()
  const composingNow = useRef(false)
  const Field = multiline ? 'textarea' : 'input'

  const changed = (text: string) => {
    if (composingNow.current) return setComposing(text)
    setComposing(undefined)
    onChanged?.(text)
  }
  return (
    <div
      className={`${styles.field} ${props.plain ? styles.plain : ''} ${multiline ? styles.multiline : ''} ${props.className ?? ''}`}
      style={props.style}
    >
      {props.leading}
      <Field
        ref={props.autoFocus ? takeFocus : props.ref}
        className={styles.input}
        value={composing ?? value}
        placeholder={hintText}
        aria-label={props.label ?? hintText}
        maxLength={maxLength}
        rows={multiline ? rows : undefined}
        inputMode={props.inputMode}
        enterKeyHint={multiline ? 'enter' : props.inputMode === 'search' ? 'search' : 'done'}
        disabled={props.disabled}
        autoComplete="off"
        onChange={event => changed(event.currentTarget.value)}
        onCompositionStart={() => {
          composingNow.current = true
        }}
        onCompositionEnd={event => {
          composingNow.current = false
          changed(event.currentTarget.value)
        }}
        onContextMenu={event => {
          // A phone in Chinese has such a menu of its own.
          if (navigator.language.startsWith('zh')) return
          event.preventDefault()
          const { currentTarget: field, clientX: x, clientY: y } = event
          void import('./selectionMenu').then(menu => menu.showSelectionMenu(field, { x, y }))
        }}
        onKeyDown={event => {
          if (event.key !== 'Enter' || multiline || composingNow.current) return
          event.currentTarget.blur()
          onSubmitted?.(event.currentTarget.value)
        }}
      />
      {showCounter && maxLength && (
        <span className={styles.counter}>
          {value.length}/{maxLength}
        </span>
      )}
      {props.trailing}
    </div>
  )
}
