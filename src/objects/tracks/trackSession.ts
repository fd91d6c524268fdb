import { anyText, number, oneOf, optional, orElse, text, wholeNumber } from '../../base/readers'
import { formatMoment } from '../../common/format'
import { deviceId } from '../../store/deviceId'
import { type ReadBy, syncedForm } from '../../store/SyncedList'

const amount = orElse(number, 0)
const count = orElse(wholeNumber, 0)

export const trackSessionForm = syncedForm({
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
  /** The number of the first point after the last pause; missing until there was one. */
  pieceStartSeq: optional(wholeNumber),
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
})

/** A recorded track; its points lie beside it. */
export type TrackSession = ReadBy<typeof trackSessionForm>

export const { read: readTrackSession, write: writeTrackSession } = trackSessionForm

/** Still being recorded, if only after a pause. */
export const isUnfinished = ({ status, deletedAt }: TrackSession) =>
  deletedAt === undefined && (status === 'recording' || status === 'paused')

/** Whether this phone records the track. One that another phone records is left alone. */
export const isRecordedHere = (session: TrackSession) =>
  isUnfinished(session) && session.syncMeta.deviceId === deviceId()

/** When the last point was measured; `updatedAt` also moves with a new name. */
export const lastPointOf = ({ startAt, activeDurationMs, pausedDurationMs }: TrackSession) =>
  startAt + activeDurationMs + pausedDurationMs

/** Never empty. */
export const trackTitle = ({ title, startAt }: TrackSession) =>
  title.trim() || `轨迹 ${formatMoment(startAt)}`

/** A track that is still being recorded goes up to its last point. */
export const endOf = (session: TrackSession) => session.endAt ?? lastPointOf(session)
