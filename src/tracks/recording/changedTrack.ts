import { changedHere } from '../../store/syncMeta'
import type { TrackSession } from '../trackSession'

type Changes = Partial<Omit<TrackSession, 'id' | 'syncMeta'>>

/**
 * The track after a step of its recording, which bears the time of the step and a name of its own. All other changes
 * go by `trackSessions`.
 */
export function changedTrack(
  session: TrackSession,
  opId: string,
  { updatedAt = Date.now(), ...changes }: Changes,
): TrackSession {
  const syncMeta = changedHere(session.syncMeta, opId, [...dirtyNames(changes), 'updatedAt'])
  return { ...session, ...changes, updatedAt, syncMeta }
}

/** The four sides of its box are one field here. */
const dirtyNames = (changes: Changes) =>
  Object.keys(changes).map(name => (name.startsWith('bbox') ? 'bbox' : name))
