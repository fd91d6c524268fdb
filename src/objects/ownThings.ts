import type { SyncedRecord } from '../store/SyncedList'
import type { MapObject } from './mapObject'
import { mapObjects } from './mapObjectStore'
import type { TrackSession } from './tracks/trackSession'
import { trackSessions } from './tracks/trackStore'

/** How much a user has of what he keeps on the map. */
export interface ThingCounts {
  markers: number
  measures: number
  tracks: number
}

/** Those on this phone; deleted ones don't count. */
export function countThings(
  objects: readonly MapObject[] = mapObjects.live,
  tracks: readonly TrackSession[] = trackSessions.live,
): ThingCounts {
  const markers = objects.filter(({ objectType }) => objectType === 'marker').length
  return { markers, measures: objects.length - markers, tracks: tracks.length }
}

/** Those that another account has on this phone. */
export async function countThingsOf(owner: string): Promise<ThingCounts> {
  const [objects, tracks] = [mapObjects.of(owner), trackSessions.of(owner)]
  await Promise.all([objects.load(), tracks.load()])
  return countThings(objects.known.items.filter(isThere), tracks.known.items.filter(isThere))
}

const isThere = ({ deletedAt }: SyncedRecord) => deletedAt === undefined

/** "1480个标记、3个测量和12条轨迹"; empty where there is nothing. */
export function thingsText({ markers, measures, tracks, catches = 0 }: ThingCounts & { catches?: number }) {
  const parts = [
    markers > 0 && `${markers}个标记`,
    measures > 0 && `${measures}个测量`,
    tracks > 0 && `${tracks}条轨迹`,
    catches > 0 && `${catches}条渔获`,
  ].filter(Boolean)
  const last = parts.pop()
  return parts.length > 0 ? `${parts.join('、')}和${last}` : last || ''
}
