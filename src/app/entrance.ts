import { goTo, pushRoute } from '../navigation/stack'
import { endStartup } from '../platform/startupDone'
import { isPrivacyAgreed } from '../store/agreement'
import { session } from '../store/session'

/** Paths that don't open over the main screen, as the start itself leads to them when they are needed. */
const startPaths = () => [
  ...['/', '/main', '/privacy-block'],
  ...(isPrivacyAgreed() ? [] : ['/privacy']),
  ...(session.signedIn ? ['/login'] : []),
]

let askedPath: string | undefined

/** A path that was typed or reloaded in a browser opens over the main screen once that is there. */
export function rememberAskedPath() {
  const { pathname, search } = location
  askedPath = startPaths().includes(pathname) ? undefined : pathname + search
}

/** Milliseconds after which the start counts as done, even if the map has not been drawn. */
const longestOpening = 20_000

export function enterMain() {
  goTo('/main')
  setTimeout(endStartup, longestOpening)
  if (askedPath) void pushRoute(askedPath)
  askedPath = undefined
}
