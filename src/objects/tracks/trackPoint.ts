import { type Wgs84, wgs84 } from '../../base/coordinates'
import {
  isTrue,
  type LooseRecord,
  map,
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
} from '../../base/readers'

const positive = map(wholeNumber, value => (value > 0 ? value : undefined))

const fields = {
  id: optional(text),
  sessionId: text,
  /** 1, 2, 3 … along the track. */
  seq: positive,
  sampledAt: optional(wholeNumber),
  /** WGS-84, as `lon` is. */
  lat: number,
  lon: number,
  altitude: optional(number),
  speedMps: optional(number),
  heading: optional(number),
  accuracyMeters: orElse(number, 0),
  verticalAccuracyMeters: optional(number),
  /** Metres from the last point of the way before it. 0 at a key point, as is the duration. */
  distanceFromPrevMeters: orElse(number, 0),
  durationFromPrevMs: orElse(wholeNumber, 0),
  /** Of the whole track up to here. */
  cumulativeDistanceMeters: orElse(number, 0),
  source: orElse(oneOf('gps', 'network', 'fused'), 'fused'),
  qualityFlag: orElse(oneOf('valid', 'low_accuracy', 'jump_suspected', 'stationary_filtered'), 'valid'),
  /** Here the track begins, or goes on after a pause. */
  isKeyPoint: isTrue,
  createdAt: optional(wholeNumber),
  deletedAt: optional(positive),
}

type Fields = RecordOf<typeof fields>

/** A measured place of a track. Times are milliseconds since 1970. */
export type TrackPoint = Omit<Fields, 'id' | 'sampledAt' | 'createdAt'> & {
  id: string
  sampledAt: number
  createdAt: number
}

/** Reads points as they are stored and as the server sends them. An entry without coordinates is dropped. */
export const readTrackPoint: Reader<TrackPoint> = map(record(fields), point => {
  const sampledAt = point.sampledAt ?? point.createdAt ?? Date.now()
  return {
    ...point,
    id: point.id ?? trackPointId(point.sessionId, point.seq),
    sampledAt,
    createdAt: point.createdAt ?? sampledAt,
  }
})

export const writeTrackPoint: (point: TrackPoint) => LooseRecord = recordWriter(fields)

export const trackPointId = (sessionId: string, seq: number) => `tp_${sessionId}_${seq}`

export const positionOf = ({ lat, lon }: Pick<TrackPoint, 'lat' | 'lon'>): Wgs84 => wgs84(lat, lon)

/** Whether the track leads through a point. The others were measured at rest or badly, and count for nothing. */
export const isOnWay = ({ qualityFlag, isKeyPoint }: TrackPoint) => isKeyPoint || qualityFlag === 'valid'
