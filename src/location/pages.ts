import { page } from '../navigation/page'
import type { PickedLocation } from './LocationPrivacyModel'

export const compassPage = page(() => import('./CompassPage').then(m => m.CompassPage))

/** Lets the user choose a place and whether others see it. */
export const locationPrivacyPage = page(() =>
  import('./LocationPrivacyPage').then(m => m.LocationPrivacyPage),
).returns<PickedLocation>()
