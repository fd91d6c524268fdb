import { silence, type TrackSample } from './trackSample'
import { length, scaled, sum, towards, type Vector } from './vectors'

/** Metres. On so short a way, waves and errors move a slow phone to and fro. */
const sway = 12
/** Metres a second. */
const slow = 3
/** Metres a second, below which phones don't know where they go. */
const leastSpeed = 0.5

/** Milliseconds. In a longer rest, small errors would become a way. */
const longestStep = 120_000

interface Reading {
  at: number
  velocity: Vector
  /** The phone has said 0, as some do as long as they are slow. */
  isZero: boolean
}

/** What the phone says of its own speed. That is right where positions are not: under trees and cliffs, and in bends. */
export class Speedometer {
  private readings: Reading[] = []
  private toldAt = 0

  hear({ sampledAt: at, speedMps, heading }: TrackSample) {
    if (at - this.toldAt > silence) this.readings = []
    const before = this.readings.at(-1)?.velocity
    if (speedMps) this.toldAt = at
    else if (!before) return
    // Now and then a position comes from elsewhere, and knows no speed.
    const velocity = speedMps ? velocityOf(speedMps, heading, before) : before!
    this.readings.push({ at, velocity, isZero: speedMps === 0 })
    if (this.readings[0]!.at < at - longestStep) this.readings.shift()
  }

  /** The length of the way since then; missing unless the phone has told its speed all the time. */
  since(time: number): { metres: number; isSure: boolean } | undefined {
    const { readings } = this
    if (!readings[0] || readings[0].at > time) return undefined
    const later = readings.filter(({ at }) => at > time)
    let [metres, path, way, before]: [number, number, Vector, number] = [0, 0, [0, 0], time]
    for (const { at, velocity } of later) {
      const step = scaled(velocity, (at - before) / 1000)
      before = at
      path += length(step)
      way = sum(way, step)
      if (path < sway && length(velocity) < slow) continue
      metres += length(way)
      ;[path, way] = [0, [0, 0]]
    }
    return { metres: metres + length(way), isSure: !later.some(({ isZero }) => isZero) }
  }
}

function velocityOf(speed: number, heading?: number, before: Vector = [0, 0]): Vector {
  if (heading !== undefined) return towards(heading, speed)
  if (speed < leastSpeed) return [0, 0]
  return length(before) > 0 ? scaled(before, speed / length(before)) : [0, speed]
}
