import { Capacitor } from '@capacitor/core'
import { ownOrigins } from './addresses'

/**
 * On a phone each page within the app can call the phone's plugins: it could have every position sent to it, or the
 * login with the next start. There pages of others open in the browser.
 */
export const foreignPagesOpenOutside = Capacitor.isNativePlatform()

/** Before anything is shown, as links and scripts of our own pages may lead elsewhere, too. */
export function keepForeignPagesOut() {
  if (!foreignPagesOpenOutside) return
  const rule = document.createElement('meta')
  rule.httpEquiv = 'Content-Security-Policy'
  rule.content = `frame-src ${ownOrigins.join(' ')}; object-src 'none'`
  document.head.append(rule)
}
