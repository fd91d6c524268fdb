/*
 * Checks how old positions are when `datePositions` hands them on, with faked clocks and timers.
 * Each test makes a phone, feeds it positions, lets time pass so that the waiting batch is handed
 * over, and compares the ages in seconds.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { hourMs, minuteMs } from '../base/chinaTime'

const start = Date.parse('2027-05-01T05:30:00+08:00')

/** A phone whose clock is ahead by so much. */
async function aPhone(ahead = 0) {
  // The module remembers the last time from far ahead; a fresh import keeps one test's phone from
  // affecting the next.
  vi.resetModules()
  vi.setSystemTime(start + ahead)
  const { datePositions } = await import('./positionTimes')
  const ages: [name: string, seconds: number][] = []
  const take = datePositions<string>((name, time) =>
    ages.push([name, Math.round((Date.now() - time) / 1000)]),
  )
  const satellites = () => Date.now() - ahead
  return { ages, take, satellites, wait: (seconds: number) => vi.advanceTimersByTime(seconds * 1000) }
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'] })
  return () => vi.useRealTimers()
})

test('positions are as old as their way to the app is long, whatever time they tell', async () => {
  const { ages, take, satellites, wait } = await aPhone(10 * minuteMs)
  const tell = (name: string, time: number) => {
    take(name, time)
    // Far longer than the 100 ms in which positions count as one batch, so each stands alone and
    // is its own newest.
    wait(4)
  }
  tell('by Wi-Fi', Date.now())
  tell('the first of the satellites', satellites())
  tell('the second', satellites())
  tell('by Wi-Fi again', Date.now())
  expect(ages.map(([, age]) => age)).toEqual([0, 0, 0, 0])
})

test('what a locked phone has kept back keeps its distance from the newest', async () => {
  const { ages, take, satellites, wait } = await aPhone(10 * minuteMs)
  // Three arrivals without a wait form one batch: the first was told 3,600,000 ms before the last,
  // so it comes out 3600 seconds old.
  take('an hour ago', satellites() - hourMs)
  take('then', satellites() - 4000)
  take('now', satellites())
  wait(1)
  expect(ages).toEqual([
    ['an hour ago', 3600],
    ['then', 4],
    ['now', 0],
  ])
})

test('a phone that sleeps as soon as it has measured knows how old the position is', async () => {
  const { ages, take, wait } = await aPhone()
  take('before', Date.now())
  // Moves the clock without running timers, as sleep does. The arrival time was noted before, so
  // the late timer still yields 3600 seconds.
  vi.setSystemTime(Date.now() + hourMs)
  wait(1)
  expect(ages).toEqual([['before', 3600]])
})
