import { dayOf } from '../../base/chinaTime'
import type { LocationPrivacyProps } from '../../location/LocationPrivacyModel'
import { stillThere } from '../../location/locationFix'
import { trueNow } from '../../net/serverClock'
import { recordOwner } from '../../store/recordOwner'
import type { CatchDraft } from './catchDraft'

type Place = Pick<LocationPrivacyProps, 'position' | 'address'>

/** Where the user has last said that something was caught, and on which day. */
let last: { place: Place; owner: string; day: string } | undefined

export function notePlaceOfDay({ fishTime }: CatchDraft, { position, address }: Place) {
  if (fishTime === undefined) return
  last = { place: { position, address }, owner: recordOwner(), day: dayOf(fishTime) }
}

/** In the evening the photos of a day mostly come from one place, and he need not look for it each time. */
export function placeOfDay({ fishTime }: CatchDraft): Place | undefined {
  const isOver = fishTime !== undefined && trueNow() - fishTime > stillThere
  return isOver && last?.owner === recordOwner() && last.day === dayOf(fishTime) ? last.place : undefined
}
