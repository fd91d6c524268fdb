import { clamp } from '../../base/numbers'
import { silence, type TrackSample, unseenSpeed } from './trackSample'
import { length, scaled, sum, towards, type Vector } from './vectors'

/** Metres and milliseconds. Within them waves and errors move a slow phone to and fro. */
const sway = 12
const longestSway = 15_000
/** Metres a second, from which a phone isn't slow. */
const fast = 3
/** Metres a second. What is slower than this may be errors alone. */
const leastSpeed = 0.7
/** Metres a second, below which phones don't know where they go. */
const aimless = 0.5
/** Metres a second. Some phones say that they stand as long as they are no faster. */
export const standing = 2

/** Milliseconds. Whoever has rested for longer has hardly gone a way. */
const longestStep = 600_000

/** What the phone has said of its speed since the reading before. */
interface Reading {
  at: number
  velocity: Vector
  /** How much faster the user may have been, in metres a second. */
  more: number
}

/** What the phone says of its own speed. That is right where positions are not: under trees and cliffs, and in bends. */
export class Speedometer {
  private readonly readings: Reading[] = []
  private toldAt = Number.NEGATIVE_INFINITY

  hear({ sampledAt: at, speedMps: speed, heading }: TrackSample) {
    const { readings } = this
    const before = readings.at(-1)
    const isSilent = at - this.toldAt > silence
    if (speed !== undefined) this.toldAt = at
    // Now and then a position comes from elsewhere, and knows no speed.
    const told = speed === undefined ? before! : readingOf(speed, heading, before?.velocity)
    readings.push({ ...(isSilent ? unknown : told), at })
    if (readings[0]!.at < at - longestStep) readings.shift()
  }

  /** The length of the way since then, for which the positions say so much. They decide only what the phone doesn't know. */
  metresSince(time: number, straight: number): number {
    const { readings } = this
    if (readings[0]!.at > time) return straight
    let [metres, more] = [0, 0]
    let [path, way, begun, before]: [number, Vector, number, number] = [0, [0, 0], time, time]
    const closePiece = () => {
      if (length(way) * 1000 >= leastSpeed * (before - begun)) metres += length(way)
      else more += path
      ;[path, way, begun] = [0, [0, 0], before]
    }
    for (const reading of readings) {
      if (reading.at <= time) continue
      const seconds = (reading.at - before) / 1000
      const step = scaled(reading.velocity, seconds)
      path += length(step)
      way = sum(way, step)
      more += reading.more * seconds
      before = reading.at
      if (path >= sway || before - begun >= longestSway || length(reading.velocity) >= fast) closePiece()
    }
    closePiece()
    return clamp(straight, metres, metres + more)
  }
}

const unknown = { velocity: [0, 0], more: unseenSpeed } as const

function readingOf(speed: number, heading?: number, before: Vector = [0, 0]): Omit<Reading, 'at'> {
  if (speed < aimless) return { velocity: [0, 0], more: speed || standing }
  if (heading !== undefined) return { velocity: towards(heading, speed), more: 0 }
  return { velocity: length(before) > 0 ? scaled(before, speed / length(before)) : [0, speed], more: 0 }
}
