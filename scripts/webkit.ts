import { execFileSync } from 'node:child_process'
import { installPackages } from './chromium'

/** Debian's packages: the driver, a screen that nobody sees, and what opens a window. */
const packages = ['webkit2gtk-driver', 'xvfb', 'xauth', 'gir1.2-webkit2-4.1', 'python3-gi']

/** Whether tests can run in WebKit, of which all browsers of iPhones are made. */
export function hasWebkit(): boolean {
  try {
    execFileSync('which', ['WebKitWebDriver', 'xvfb-run', 'xauth'])
    execFileSync('/usr/bin/python3', ['-c', "import gi; gi.require_version('WebKit2', '4.1')"])
    return true
  } catch {
    return false
  }
}

/** Tests go on without it. */
export function findWebkit() {
  try {
    if (!hasWebkit()) installPackages(packages)
  } catch (error) {
    console.warn('WebKit could not be installed:', error)
  }
  if (!hasWebkit())
    console.warn(`No WebKit found, so nothing shows whether iPhones can use the app: ${packages.join(' ')}`)
}
