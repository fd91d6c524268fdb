import type { ReactNode } from 'react'
import styles from './WideButton.module.css'

interface WideButtonProps {
  children: ReactNode
  /** Filled for what a page is for; outlined for what stands beside it; danger for what cannot be undone. */
  look?: 'filled' | 'outlined' | 'danger'
  /** Looks disabled, but still takes a tap, to say what is missing. */
  waiting?: boolean
  disabled?: boolean
  type?: 'button' | 'submit'
  onClick?: () => void
  className?: string
}

/** A page's main action, as wide as its content. */
export function WideButton({
  look = 'filled',
  waiting,
  className = '',
  type = 'button',
  ...rest
}: WideButtonProps) {
  const classes = [styles.button, styles[look], waiting ? styles.waiting : '', className]
  return <button type={type} className={classes.join(' ')} {...rest} />
}
