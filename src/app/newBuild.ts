import { Capacitor } from '@capacitor/core'
import { reaction } from 'mobx'
import { pageStack } from '../navigation/stack'
import { keepNewerFiles } from '../platform/appFiles'
import { mayReload, reloadApp } from '../store/carriedOver'

/** For which newer build this window has loaded itself again, whatever came of it. */
const triedKey = 'ostrelle-build'

let newer: string | undefined

const canChange = () => import.meta.env.PROD && !Capacitor.isNativePlatform()

/**
 * Takes a window that stays open over to a newer build of the app: it loads itself again, once, when the user opens a
 * page that its address brings back. What that would break off or lose says so by `stayWhile`.
 */
export function followNewBuilds() {
  if (!canChange()) return
  reaction(
    () => pageStack.top?.key ?? 0,
    (key, before) => {
      // Whoever has closed a page goes on where he was.
      if (key < before || !mayGoOver() || !pageStack.top?.path) return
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
  if (top === pageStack.top && mayGoOver()) goOver()
}

/** Only the main screen and the page above it come back: whatever lies between is gone. */
function mayGoOver(): boolean {
  const [main, , ...others] = pageStack.pages.filter(({ leaving }) => !leaving)
  return main?.path === '/main' && others.length === 0 && mayReload()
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
