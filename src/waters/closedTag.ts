import { closedWaters } from '../banZones/closedWaters'
import { dayOf } from '../base/chinaTime'
import type { Position } from '../base/coordinates'
import { trueNow } from '../net/serverClock'
import { closedTag, isWithin, type Period } from '../shared/season'

interface Closable {
  tags?: readonly string[]
  closure?: Period
}

export const isForbidden = ({ tags = [] }: Closable) => tags.includes(closedTag)

/** Whether nobody goes fishing there now, because it is forbidden or the place is closed for a time. */
export const isClosed = (place: Closable) =>
  isForbidden(place) || (place.closure !== undefined && isWithin(place.closure, dayOf(trueNow())))

/** The tags of an answer that came on another day: a closed season may have begun or ended since. */
export function tagsToday(tags: readonly string[], place: Position): string[] {
  const isClosedNow = closedWaters.isInSeason(place) ?? tags.includes(closedTag)
  return [...(isClosedNow ? [closedTag] : []), ...tags.filter(tag => tag !== closedTag)]
}
