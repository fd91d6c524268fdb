/*
 * Finds an executable Chromium and, on a miss, tries to install one through apt-get before looking
 * a second time. A browser that is already there is used as it is, so nothing gets installed then.
 */
import { execFileSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

function onPath(name: string): string | undefined {
  return (process.env.PATH ?? '')
    .split(delimiter)
    .map(folder => join(folder, name))
    .find(file => {
      // accessSync throws instead of returning false, so the catch turns a missing or unexecutable
      // file into a "no" and the search goes on to the next folder.
      try {
        accessSync(file, constants.X_OK)
        return true
      } catch {
        return false
      }
    })
}

/**
 * The order of the names decides, not that of the folders: chromium in the last folder wins over
 * google-chrome in the first.
 */
const installed = () => names.map(onPath).find(file => file !== undefined)

/** Does nothing where they can't be installed. */
export function installPackages(packages: string[]) {
  // Windows has no getuid, so the comparison with 0 fails there too and the function returns.
  if (process.getuid?.() !== 0 || !onPath('apt-get')) return
  console.log(`Installing Debian’s ${packages.join(', ')} for the browser tests …`)
  execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' })
  execFileSync('apt-get', ['install', '-y', '-qq', ...packages], {
    stdio: 'inherit',
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  })
}

/** The browser for tests and pictures: the setting CHROMIUM, the path, or Debian's package where it may be installed. */
export function findChromium(): string {
  const found = process.env.CHROMIUM ?? installed()
  if (found) return found
  installPackages(['chromium'])
  const nowThere = installed()
  if (nowThere) return nowThere
  throw new Error(
    'No Chromium found: install it (Debian: apt install chromium) or name it in the setting CHROMIUM.',
  )
}
