/*
 * Rolls random stations, days and phone time zones, and takes the served tide answer through the
 * reader into the curve that a phone draws. The curve must agree with its own turning points and
 * directions, and with a sea level worked out separately from the harmonic constants. The seed is
 * part of the failure messages, so a failing run can be repeated.
 */
import { createTidePredictor } from '@neaps/tide-predictor'
import { afterEach, expect, test } from 'vitest'
import { clockOf, dayMs, dayOf, midnightOf, minuteMs } from '../../src/base/chinaTime'
import { dateOnly } from '../../src/common/days'
import { cm } from '../../src/shared/unitFactors'
import { TideCourse } from '../../src/tides/station/TideCourse'
import { readTideDetail } from '../../src/tides/station/tideDetail'
import { Dice } from '../world/dice'
import { harmonicsOf, type TideStation, tideStations } from '../world/tides/tideStations'
import { tideDetail } from './tideRoutes'

const home = process.env.TZ
afterEach(() => {
  process.env.TZ = home
})

/**
 * Some lie behind China and some ahead, up to UTC+14, so the phone's own date can differ from
 * China's either way.
 */
const zones = ['Asia/Shanghai', 'Asia/Tokyo', 'Europe/London', 'America/New_York', 'Pacific/Kiritimati']

/** Metres; what rounding leaves where the water stands still. */
const level = 0.01 * cm

/** Metres: the curve runs straight on over dips of up to 5 cm, and between the hours it is a little off. */
const near = 5.5 * cm

/** Metres, straight from the harmonic constants. */
function seaLevel(station: TideStation, time: number): number {
  const { waves, meanLevel } = harmonicsOf(station)
  const start = new Date(time)
  const end = new Date(time + minuteMs)
  // A window of one minute in steps of 60 seconds, whose first entry is the level at the asked
  // time itself.
  const [now] = createTidePredictor(waves, { offset: meanLevel }).getTimelinePrediction({
    start,
    end,
    timeFidelity: 60,
  })
  return now!.level
}

test('at any station and minute, height, direction, curve and turning points agree with one another and the sea', () => {
  const seed = Number(process.env.SEED ?? Date.now() % 1_000_000)
  const dice = new Dice(seed)
  const roll = (sides: number) => dice.whole(0, sides - 1)
  for (let day = 0; day < 60; day++) {
    process.env.TZ = zones[roll(zones.length)]
    const station = tideStations[roll(tideStations.length)]!
    // Two years of 365 days, so the last possible day is 2027-12-31.
    const midnight = midnightOf('2026-01-01') + roll(2 * 365) * dayMs
    const answer = tideDetail(station, dayOf(midnight), midnight)
    const course = new TideCourse(readTideDetail(answer)!, dateOnly(new Date(midnight)))

    const asked = `SEED=${seed}: ${station.name}, ${dayOf(midnight)}, phone in ${process.env.TZ}`
    for (const turn of course.turns) {
      expect(course.heightAt(turn.hour), asked).toBeCloseTo(turn.height, 6)
      for (const beside of [turn.hour - 0.2, turn.hour + 0.2]) {
        // Twelve minutes to either side the water must be lower than a high and higher than a low.
        // Beyond the ends of the curve there is no height, and the turn's own makes the difference
        // zero.
        const fall = turn.height - (course.heightAt(beside) ?? turn.height)
        expect(fall * (turn.isHigh ? 1 : -1), asked).toBeGreaterThan(-level)
      }
    }
    // The first and last minute are asked on each day, as the curve's ends are where neighbours
    // are missing.
    for (const minute of [0, 1439, ...Array.from({ length: 8 }, () => roll(1440))]) {
      const time = midnight + minute * minuteMs
      const height = course.heightAt(minute / 60)!
      expect(Math.abs(height - seaLevel(station, time)), `${asked}, ${clockOf(time)}`).toBeLessThan(near)
      // After the last turn the day's end stands in for the next one. At 2.0 m with a high of 4.5
      // m ahead, rising gives 2.5 and passes; falling would give -2.5.
      const ahead = course.turns.find(turn => turn.hour > minute / 60)?.height ?? course.heightAt(24)!
      const rise = (ahead - height) * (course.isRising(minute / 60) ? 1 : -1)
      expect(rise, `${asked}, ${clockOf(time)}`).toBeGreaterThan(-level)
    }
  }
})
