import { loadOwnThings } from '../../objects/countUnsent'
import { mapObjects } from '../../objects/mapObjectStore'
import { countThings, thingsText } from '../../objects/ownThings'
import { trackSessions } from '../../objects/tracks/trackStore'
import { deployment } from '../../platform/deployment'
import type { SyncedRecord } from '../../store/SyncedList'
import { fetchBelongings } from '../api'

/** All that the user has in the cloud and on this phone, in words. Without an answer it is what the phone knows of. */
export async function describeBelongings(signal: AbortSignal): Promise<string> {
  const [inCloud] = await Promise.all([
    deployment.ownServer ? fetchBelongings(signal).catch(() => undefined) : undefined,
    loadOwnThings(),
  ])
  if (!inCloud) return thingsText(countThings())
  const isOnlyHere = ({ remoteId, syncMeta }: SyncedRecord) => !remoteId && syncMeta.baseVersion === undefined
  const here = countThings(mapObjects.live.filter(isOnlyHere), trackSessions.live.filter(isOnlyHere))
  return thingsText({
    markers: inCloud.markers + here.markers,
    measures: inCloud.measures + here.measures,
    tracks: inCloud.tracks + here.tracks,
    catches: inCloud.catches,
  })
}
