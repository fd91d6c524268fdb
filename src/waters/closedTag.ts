import { closedWaters } from '../banZones/closedWaters'
import type { Position } from '../base/coordinates'
import { closedTag } from '../shared/season'

export const isClosed = ({ tags = [] }: { tags?: readonly string[] }) => tags.includes(closedTag)

/** The tags of an answer that came on another day: a closed season may have begun or ended since. */
export function tagsToday(tags: readonly string[], place: Position): string[] {
  const isClosedNow = closedWaters.isInSeason(place) ?? tags.includes(closedTag)
  return [...(isClosedNow ? [closedTag] : []), ...tags.filter(tag => tag !== closedTag)]
}
