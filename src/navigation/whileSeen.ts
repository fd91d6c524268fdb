import { reaction } from 'mobx'
import type { PageLife } from '../common/PageLife'
import { onAppState } from '../platform/appState'
import { pageStack } from './stack'

/**
 * Runs what is needed only while the user sees the page, such as a camera: begins when the page is open, and again
 * whenever it is back; ends when another page covers it, the app goes to the background or the page closes.
 */
export function whileSeen(life: PageLife, begin: () => () => void) {
  let end: (() => void) | undefined
  let inFront = true
  const look = () => {
    const seen = life.open && inFront && pageStack.top?.life === life
    if (seen) end ??= begin()
    else {
      end?.()
      end = undefined
    }
  }
  life.onEnd(look)
  life.onEnd(reaction(() => pageStack.top?.life, look))
  life.onEnd(
    onAppState(now => {
      inFront = now
      look()
    }),
  )
  look()
}
