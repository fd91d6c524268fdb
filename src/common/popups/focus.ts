/** Whoever hears the screen hears this next. */
export function focusOn(element: HTMLElement) {
  element.tabIndex = -1
  element.focus({ preventScroll: true })
}

/** Remembers what has the focus, and gives the way back to it. */
export function rememberFocus(): () => void {
  const focused = document.activeElement
  return () => {
    if (focused instanceof HTMLElement && focused.isConnected) focused.focus({ preventScroll: true })
  }
}
