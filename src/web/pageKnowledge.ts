import { Capacitor } from '@capacitor/core'
import { storedText } from '../store/preferences'
import { session } from '../store/session'
import type { PageKnowledge } from './bridge'

let locate: PageKnowledge['location'] = async () => undefined

/** The app says here how to find the user. */
export function locateForWebPages(locator: PageKnowledge['location']) {
  locate = locator
}

export const pageKnowledge: PageKnowledge = {
  systemInfo: () => ({
    windowWidth: document.body.clientWidth,
    windowHeight: document.body.clientHeight,
    statusBarHeight: Number.parseFloat(getComputedStyle(document.body).getPropertyValue('--safe-top')) || 0,
    pixelRatio: devicePixelRatio,
    platform: Capacitor.getPlatform(),
  }),
  location: () => locate(),
  stored: storedText,
  token: () => session.token,
}
