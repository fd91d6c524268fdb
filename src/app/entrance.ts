import { goTo, pushRoute } from '../navigation/stack'
import { endStartup } from '../platform/startupDone'
import { isPrivacyAgreed } from '../store/agreement'
import { session } from '../store/session'

/** Nothing opens for these over the main screen: the start asks by itself for what is still open. */
const startPaths = () => [
  ...['/', '/main', '/privacy-block'],
  ...(isPrivacyAgreed() ? [] : ['/privacy']),
  ...(session.signedIn ? ['/login'] : []),
]

let askedPath: string | undefined

/** A path that was typed or reloaded in a browser opens over the main screen, once that stands. */
export function rememberAskedPath() {
  const { pathname, search } = location
  askedPath = startPaths().includes(pathname) ? undefined : pathname + search
}

/** Whatever becomes of the map. */
const longestOpening = 20_000

export function enterMain() {
  goTo('/main')
  setTimeout(endStartup, longestOpening)
  if (askedPath) void pushRoute(askedPath)
  askedPath = undefined
}
