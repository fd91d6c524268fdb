import { goTo, pushRoute } from '../navigation/stack'

/** These lead to the main screen by themselves. */
const startPaths = ['/', '/main', '/privacy', '/privacy-block', '/login']

let askedPath: string | undefined

/** A path that was typed or reloaded in a browser opens over the main screen, once that stands. */
export function rememberAskedPath() {
  const { pathname, search } = location
  askedPath = startPaths.includes(pathname) ? undefined : pathname + search
}

export function enterMain() {
  goTo('/main')
  if (askedPath) void pushRoute(askedPath)
  askedPath = undefined
}
