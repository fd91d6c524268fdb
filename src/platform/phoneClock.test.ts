/*
 * Drives the clock under test with a made-up phone, without real waiting. Its state is true time,
 * time spent awake and how far the clock was set. Waiting moves the first two and sleep only the
 * first, so that a sleep and a clock set forward look alike until a satellite or server time is
 * heard.
 */
import { expect, test } from 'vitest'
import { hourMs, minuteMs } from '../base/chinaTime'
import { PhoneClock } from './phoneClock'

/** A phone whose clock can be set, and which may sleep. */
function aPhone() {
  const start = Date.parse('2026-12-31T15:50:00Z')
  let [truth, awake, set] = [0, 0, 8 * hourMs]
  const clock = new PhoneClock(
    () => start + truth + set,
    () => awake,
  )
  const phone = {
    clock,
    wait(milliseconds: number) {
      truth += milliseconds
      awake += milliseconds
    },
    sleep(milliseconds: number) {
      truth += milliseconds
    },
    setClock(by: number) {
      set += by
    },
    /** A position that was measured so long ago, or an answer of the server. */
    hear: (late = 0, witness: 'satellites' | 'server' = 'satellites') =>
      clock.hear(witness, start + truth - late),
    /** How much time has passed by the clock that can't be set. */
    get passed() {
      return truth + set - clock.set - 8 * hourMs
    },
    get now() {
      return start + truth + set
    },
    get truth() {
      return truth
    },
  }
  return phone
}

test('a clock that is set doesn’t change how much time has passed, and a sleep does', () => {
  const phone = aPhone()
  for (const late of [300, 400]) {
    phone.wait(4000)
    phone.hear(late)
  }
  const change = (by: number, slept = 0) => {
    phone.setClock(by)
    phone.sleep(slept)
    phone.wait(minuteMs)
    // The first position after a sleep may be an old one.
    phone.hear(Math.max(300, slept - minuteMs))
    // After three hours' sleep the position before this one is 2 h 59 min late; this one, half a
    // second late, replaces it because the smallest difference counts.
    phone.hear(500)
    expect(phone.passed - phone.truth).toBeCloseTo(0, -3)
  }
  change(-hourMs)
  change(9 * hourMs)
  change(0, 3 * hourMs)
  change(-2 * hourMs, hourMs)
  change(9 * hourMs, 2 * hourMs)
})

test('where positions bear the phone’s own time, the server tells a clock that was set from a sleep', () => {
  const phone = aPhone()
  const position = () => phone.clock.hear('satellites', phone.now - 400)
  position()
  phone.hear(100, 'server')
  phone.setClock(9 * hourMs)
  position()
  expect(phone.clock.wantsServer).toBe(true)
  // Positions that echo the phone's time can't tell, so the leap of 9 hours counts as a sleep
  // until the server is heard.
  expect(phone.passed).toBe(9 * hourMs)
  phone.hear(1200, 'server')
  expect(phone.clock.wantsServer).toBe(false)
  expect(phone.passed).toBeCloseTo(0, -4)
  phone.sleep(3 * hourMs)
  position()
  phone.hear(100, 'server')
  expect(phone.passed).toBeCloseTo(3 * hourMs, -4)
})

test('an old position that comes again and again says nothing against the phone’s clock', () => {
  const phone = aPhone()
  phone.setClock(-8 * hourMs)
  const age = 8.5 * hourMs
  // From one to the next, the times borne move by 100, -97 and 27 ms, below the 500 that a new
  // position needs, so the doubt never becomes certainty.
  for (const [pause, waited] of [
    [0, 100],
    [50, 200],
    [3000, 103],
    [20_000, 130],
  ] as const) {
    phone.wait(pause)
    phone.hear(age + phone.truth - waited)
  }
  expect(phone.clock.wrongBy).toBe(0)
  // Two would not do: the old position's doubt yields only to the third in a row that bears the
  // phone's time.
  for (let i = 0; i < 3; i++) {
    phone.wait(1000)
    phone.hear()
  }
  expect(phone.clock.aheadOf('satellites')).toBe(0)
})
