/*
 * Turns a line on the map into the record of a trip along it at constant speed. The line is cut
 * into equal steps, one for each interval, and each place becomes a GPS point with its time and
 * distance. The summary figures are then derived from the same points and corners, so that the two
 * agree.
 */
import { wgs84 } from '../../src/base/coordinates'
import type { LooseRecord } from '../../src/base/readers'
import { placesAlong } from '../../src/shared/distance'

interface Way {
  sessionId: string
  /** Longitude and latitude, WGS-84. */
  line: [number, number][]
  /**
   * In milliseconds, like the interval that is added to it.
   */
  startAt: number
  /** Metres a second. */
  speed: number
}

/** Between two points of a track. */
const interval = 10_000

/** A track as a phone would have recorded it on this way: the record's figures and its points. */
export function recordedTrack({ sessionId, line, startAt, speed }: Way) {
  // Metres covered in one interval: 1.3 m/s × 10,000 ms / 1000 = 13 m.
  const step = (speed * interval) / 1000
  // The line has longitude first, wgs84 takes latitude first.
  const corners = line.map(([lon, lat]) => wgs84(lat, lon))
  // "index &&" makes the first point's distance and duration 0, since nothing precedes it. At 13 m
  // a step the fourth point stands at 39 m.
  const points = placesAlong(corners, step).map(({ lat, lng }, index): LooseRecord & { seq: number } => ({
    id: `tp_${sessionId}_${index + 1}`,
    sessionId,
    seq: index + 1,
    sampledAt: startAt + index * interval,
    createdAt: startAt + index * interval,
    lat,
    lon: lng,
    speedMps: speed,
    accuracyMeters: 5,
    source: 'gps',
    qualityFlag: 'valid',
    distanceFromPrevMeters: index && step,
    durationFromPrevMs: index && interval,
    cumulativeDistanceMeters: index * step,
    isKeyPoint: index === 0,
  }))
  // Taken from the corners, not the points, so a bend that falls between two points still lies
  // inside the box.
  const lats = corners.map(({ lat }) => lat)
  const lons = corners.map(({ lng }) => lng)
  // One interval fewer than points: 100 points last 990 seconds.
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
