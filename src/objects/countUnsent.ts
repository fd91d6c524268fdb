import { trackSessions } from '../tracks/trackStore'
import { mapObjects } from './mapObjectStore'

/** How many of the user's own things are only on this phone, or have changed here since the last backup. */
export const countUnsent = () =>
  [...mapObjects.live, ...trackSessions.live].filter(({ syncMeta }) => syncMeta.syncState !== 'synced').length
