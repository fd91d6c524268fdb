/** Whoever taps twice means once: the second tap must not close the box that the first has opened. */
export function keepBoxesOpenOnDoubleTaps() {
  const listener = (event: MouseEvent) => {
    const besideBox = event.target instanceof Element && event.target.closest('.adm-mask')
    if (besideBox && event.detail > 1) event.stopPropagation()
  }
  addEventListener('click', listener, { capture: true })
}
