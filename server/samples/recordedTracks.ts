import { wgs84 } from '../../src/base/coordinates'
import type { LooseRecord } from '../../src/base/readers'
import { haversineMeters } from '../../src/common/distance'

interface Way {
  sessionId: string
  /** Longitude and latitude, WGS-84. */
  line: [number, number][]
  startAt: number
  /** Metres a second. */
  speed: number
}

/** Between two points of a track. */
const interval = 10_000

/** A track as a phone would have recorded it on this way: the record's figures and its points. */
export function recordedTrack({ sessionId, line, startAt, speed }: Way) {
  const step = (speed * interval) / 1000
  const points = placesAlong(line, step).map(([lon, lat], index): LooseRecord & { seq: number } => ({
    id: `tp_${sessionId}_${index + 1}`,
    sessionId,
    seq: index + 1,
    sampledAt: startAt + index * interval,
    createdAt: startAt + index * interval,
    lat,
    lon,
    speedMps: speed,
    accuracyMeters: 5,
    source: 'gps',
    qualityFlag: 'valid',
    distanceFromPrevMeters: index && step,
    durationFromPrevMs: index && interval,
    cumulativeDistanceMeters: index * step,
    isKeyPoint: index === 0,
  }))
  const [lons, lats] = [0, 1].map(axis => line.map(corner => corner[axis]!)) as [number[], number[]]
  const duration = (points.length - 1) * interval
  const [first, last] = [points[0]!, points.at(-1)!]
  const figures = {
    startAt,
    endAt: startAt + duration,
    activeDurationMs: duration,
    pointCount: points.length,
    distanceMeters: last.cumulativeDistanceMeters,
    avgSpeedMps: speed,
    maxSpeedMps: speed,
    startLat: first.lat,
    startLon: first.lon,
    endLat: last.lat,
    endLon: last.lon,
    bboxMinLat: Math.min(...lats),
    bboxMinLon: Math.min(...lons),
    bboxMaxLat: Math.max(...lats),
    bboxMaxLon: Math.max(...lons),
    status: 'completed',
    samplePolicyVersion: 2,
  }
  return { figures, points }
}

/** Every so many metres of the way; what is left at its end is shorter than a step. */
function placesAlong(line: [number, number][], step: number): [number, number][] {
  const places: [number, number][] = []
  let ahead = 0
  for (const [index, [lon, lat]] of line.slice(0, -1).entries()) {
    const [nextLon, nextLat] = line[index + 1]!
    const length = haversineMeters(wgs84(lat, lon), wgs84(nextLat, nextLon))
    for (; ahead < length; ahead += step) {
      const part = ahead / length
      places.push([lon + (nextLon - lon) * part, lat + (nextLat - lat) * part])
    }
    ahead -= length
  }
  return places
}
