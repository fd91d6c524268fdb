import { Capacitor } from '@capacitor/core'
import { reaction } from 'mobx'
import { homeMap } from '../map/homeMap'
import { pageStack } from '../navigation/stack'
import { keepNewerFiles } from '../platform/appFiles'
import { reloadApp } from '../store/carriedOver'

/** For which newer build this window has loaded itself again, whatever came of it. */
const triedKey = 'ostrelle-build'

let newer: string | undefined

const canChange = () => import.meta.env.PROD && !Capacitor.isNativePlatform()

/**
 * Takes a window that stays open over to a newer build of the app: it loads itself again, once, when the user opens a
 * page that its address brings back. While there is anything to lose, it doesn't even ask for one.
 */
export function followNewBuilds() {
  if (!canChange()) return
  reaction(
    () => pageStack.top?.key ?? 0,
    (key, before) => {
      // Whoever has closed a page may be back in a form.
      if (key < before || !isNothingBelow() || !pageStack.top?.path) return
      if (newer) goOver()
      else void look()
    },
  )
}

/** The server may no longer have a page of the build that this window runs. */
export async function replaceMissingPage() {
  if (!canChange()) return
  const { top } = pageStack
  if (!newer) await look()
  if (top === pageStack.top && isNothingBelow()) goOver()
}

/** Whether the shown page lies on the main screen, with nothing begun on its map. */
function isNothingBelow(): boolean {
  const [main, , ...others] = pageStack.pages.filter(({ leaving }) => !leaving)
  return main?.path === '/main' && others.length === 0 && !homeMap.isInUse
}

function goOver() {
  if (!newer || sessionStorage.getItem(triedKey) === newer) return
  sessionStorage.setItem(triedKey, newer)
  reloadApp()
}

let looking: Promise<void> | undefined

function look(): Promise<void> {
  looking ??= findNewerBuild()
    .catch(() => undefined)
    .then(found => {
      newer ??= found
      looking = undefined
    })
  return looking
}

/** Gives the name of its first file as soon as the next start gets it. */
async function findNewerBuild(): Promise<string | undefined> {
  const page = await (await fetch('/', { cache: 'no-cache' })).text()
  const files: string[] = page.match(/\/assets\/[^"]+\.js/g) ?? []
  const isOwn = [...document.scripts].some(({ src }) => src && files.includes(new URL(src).pathname))
  if (isOwn) return
  await keepNewerFiles()
  return files[0]
}
