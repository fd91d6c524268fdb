import { closedWaters } from '../banZones/closedWaters'
import type { Position } from '../base/coordinates'

/** What the server says of a place where nobody may fish now. */
export const closedTag = '禁钓'

export const isClosed = ({ tags = [] }: { tags?: readonly string[] }) => tags.includes(closedTag)

/** The tags of an answer that came on another day: a closed season may have begun or ended since. */
export function tagsToday(tags: readonly string[], place: Position): string[] {
  const isClosedNow = closedWaters.isInSeason(place) ?? tags.includes(closedTag)
  return [...(isClosedNow ? [closedTag] : []), ...tags.filter(tag => tag !== closedTag)]
}
