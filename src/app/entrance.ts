import { goTo, pushRoute } from '../navigation/stack'

let askedPath = '/'

/** A path that was typed or reloaded in a browser opens over the main screen, once that stands. */
export function rememberAskedPath() {
  askedPath = location.pathname + location.search
}

export function enterMain() {
  const asked = askedPath
  askedPath = '/'
  goTo('/main')
  if (!startPaths.includes(asked)) void pushRoute(asked)
}

/** These lead to the main screen by themselves. */
const startPaths = ['/', '/main', '/privacy', '/privacy-block', '/login']
