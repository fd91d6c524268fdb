import { minuteMs } from '../../base/chinaTime'
import { type Wgs84, wgs84 } from '../../base/coordinates'
import { haversineMeters } from '../../shared/distance'
import type { PlaybackPoint } from './playbackPoint'

/** Where the user stayed for a while. */
export interface PlaybackStop {
  position: Wgs84
  durationMs: number
  /** The last replayed point before the user went on. */
  pointIndex: number
}

const leastStay = 300_000
/** So long without any measurement tells nothing of where the phone was. */
const longestSilence = 1_800_000
/** Metres, by which a boat swings about its anchor. */
const reach = 50
/** Metres, within which all stays are one. */
const sameGround = 500
/** Metres a second; who goes on no faster than this stays. */
const drift = 0.1
/** More would hide the line. */
const mostStops = 4

/** A run of positions about one place. */
interface Stay {
  center: Wgs84
  first: PlaybackPoint
  last: PlaybackPoint
  count: number
}

/**
 * The longest stays, in their order. `measured` holds the points at rest, too, which are not replayed. Of several whose
 * signs would lie upon each other, only the longest shows.
 */
export function detectPlaybackStops(
  measured: readonly PlaybackPoint[],
  replayed: readonly PlaybackPoint[],
  /** Metres, from one end of the map to the other. */
  width: number,
): PlaybackStop[] {
  const apart = Math.max(2 * reach, width / 5)
  const stops: PlaybackStop[] = []
  for (const { center: position, first, last } of staysOf(measured)) {
    const durationMs = last.sampledAt - first.sampledAt
    const drifted = haversineMeters(first.position, last.position) > (drift * durationMs) / 1000
    if (durationMs < leastStay || drifted) continue
    const pointIndex = Math.max(
      0,
      replayed.findLastIndex(({ sampledAt }) => sampledAt <= last.sampledAt),
    )
    const stop = { position, durationMs, pointIndex }
    const near = stops.find(other => haversineMeters(other.position, position) < apart)
    if (!near) stops.push(stop)
    else if (haversineMeters(near.position, position) < sameGround) near.durationMs += durationMs
    else if (durationMs > near.durationMs) Object.assign(near, stop)
  }
  const longest = stops.toSorted((a, b) => b.durationMs - a.durationMs).slice(0, mostStops)
  return stops.filter(stop => longest.includes(stop))
}

function staysOf(points: readonly PlaybackPoint[]): Stay[] {
  const stays: Stay[] = []
  let known: Stay | undefined
  const isAt = (stay: Stay | undefined, point: PlaybackPoint, silence: number): stay is Stay =>
    stay !== undefined &&
    point.sampledAt - stay.last.sampledAt <= silence &&
    haversineMeters(stay.center, point.position) <= reach
  for (const point of points) {
    let stay = stays.at(-1)
    if (!isAt(stay, point, longestSilence)) {
      // Under a roof the phone may be wrong for a while.
      if (isAt(known, point, leastStay)) stays.length = stays.indexOf(known) + 1
      else stays.push({ center: point.position, first: point, last: point, count: 0 })
      stay = stays.at(-1)!
    }
    const { center } = stay
    stay.count++
    const mean = (sofar: number, value: number) => sofar + (value - sofar) / stay.count
    stay.center = wgs84(mean(center.lat, point.position.lat), mean(center.lng, point.position.lng))
    stay.last = point
    if (point.sampledAt - stay.first.sampledAt >= minuteMs) known = stay
  }
  return stays
}
