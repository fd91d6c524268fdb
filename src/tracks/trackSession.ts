import {
  anyText,
  type LooseRecord,
  number,
  oneOf,
  optional,
  orElse,
  type Reader,
  type RecordOf,
  record,
  recordWriter,
  text,
  wholeNumber,
} from '../base/values'
import { formatMoment } from '../common/format'
import { changedHere, deviceId, readSyncMeta, writeSyncMeta } from '../store/syncMeta'

const amount = orElse(number, 0)
const count = orElse(wholeNumber, 0)

const fields = {
  id: text,
  remoteId: optional(text),
  title: orElse(anyText, ''),
  description: orElse(anyText, ''),
  status: orElse(oneOf('recording', 'paused', 'completed', 'discarded'), 'recording'),
  folderId: optional(text),
  startAt: count,
  /** Missing until the track is ended. */
  endAt: optional(wholeNumber),
  activeDurationMs: count,
  pausedDurationMs: count,
  /** When the present pause began. */
  pausedAt: optional(wholeNumber),
  distanceMeters: amount,
  avgSpeedMps: amount,
  maxSpeedMps: amount,
  pointCount: count,
  /** All places are WGS-84. */
  startLat: amount,
  startLon: amount,
  endLat: amount,
  endLon: amount,
  bboxMinLat: amount,
  bboxMinLon: amount,
  bboxMaxLat: amount,
  bboxMaxLon: amount,
  samplePolicyVersion: orElse(wholeNumber, 1),
  sourceType: orElse(oneOf('manual', 'recovered'), 'manual'),
  createdAt: count,
  updatedAt: count,
  /** Deleted tracks stay until the server has known of it for a while. */
  deletedAt: optional(wholeNumber),
  syncMeta: readSyncMeta,
}

/** A recorded track; its points lie beside it. Times are milliseconds since 1970. */
export type TrackSession = RecordOf<typeof fields>

export const readTrackSession: Reader<TrackSession> = record(fields)

const writeFields = recordWriter(fields)

export const writeTrackSession = (session: TrackSession): LooseRecord => ({
  ...writeFields(session),
  syncMeta: writeSyncMeta(session.syncMeta),
})

/** Still being recorded, if only after a pause. */
export const isUnfinished = ({ status, deletedAt }: TrackSession) =>
  deletedAt === undefined && (status === 'recording' || status === 'paused')

/** One that another phone records is its own affair. */
export const isRecordedHere = (session: TrackSession) =>
  isUnfinished(session) && session.syncMeta.deviceId === deviceId()

/** Never empty. */
export const trackTitle = ({ title, startAt }: TrackSession) =>
  title.trim() || `轨迹 ${formatMoment(startAt)}`

/** A track that is still being recorded goes up to its last change. */
export const endOf = ({ endAt, updatedAt }: TrackSession) => endAt ?? updatedAt

type Changes = Partial<Omit<TrackSession, 'id' | 'syncMeta'>>

/** The track with a change made on this phone, of which the server has yet to hear. */
export function changedTrack(
  session: TrackSession,
  opId: string,
  { updatedAt = Date.now(), ...changes }: Changes,
): TrackSession {
  const syncMeta = changedHere(session.syncMeta, opId, [...dirtyNames(changes), 'updatedAt'])
  // The phone that records a track stays its own, whoever files it.
  return {
    ...session,
    ...changes,
    updatedAt,
    syncMeta: { ...syncMeta, deviceId: session.syncMeta.deviceId || syncMeta.deviceId },
  }
}

/** The corners of its box go by one name. */
const dirtyNames = (changes: Changes) =>
  Object.keys(changes).map(name => (name.startsWith('bbox') ? 'bbox' : name))
