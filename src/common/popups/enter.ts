import { hideOthers } from 'aria-hidden'
import { focusOn, rememberFocus } from './focus'

/**
 * Takes the focus into a sheet or question that has opened over its page, and hides the page from whoever hears the screen.
 * Gives the way back.
 */
export function enter(box: HTMLElement): () => void {
  if (!box.ariaLabel) box.ariaLabel = box.querySelector('h1, h2, h3, strong, p')?.textContent ?? '请选择'
  const goBack = rememberFocus()
  const show = hideOthers(box, box.closest('section') ?? document.body)
  if (!box.contains(document.activeElement)) focusOn(box)
  return () => {
    show()
    goBack()
  }
}
