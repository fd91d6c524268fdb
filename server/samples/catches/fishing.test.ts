/*
 * Checks the sample world's catches, comments and reports on a running test server whose clock the
 * tests hold. The catches are made once before the first test, and the tests share them. Only the
 * last test moves the clock, so the others see the world as it stands on the starting day.
 */
import { afterAll, expect, test } from 'vitest'
import { dayMs } from '../../../src/base/chinaTime'
import { startTestServer } from '../../server.testing'
import { speciesOfId } from '../../world/fish/fish'
import { waterAt } from '../../world/geography/waterAt'
import { samplePlaces } from '../../world/places/samplePlaces'
import { skyAt } from '../../world/sky/sampleSky'
import { anglers } from '../anglers'

/**
 * The server reads this variable through a function, so assigning to it moves the server's time.
 */
let now = Date.parse('2026-02-10T12:00:00+08:00')
const server = await startTestServer({ now: () => now })
afterAll(() => server.close())
await server.fishUntilNow()

const waters = ['园博苑北岸', '马銮湾北岸', '东坑湾海堤内侧', '坂头水库', '竹坝水库', '江东桥下', '金鸡桥闸']
const catchesOf = (id: number) => server.catches.ownOf({ id }).list({ size: 5000 })

test('the favourite waters have three species in any 30 days, and nothing bites out of its season', () => {
  for (const name of waters) {
    const { id } = waterAt(samplePlaces.find(place => place.name === name)!.position)!
    const caught = server.catches.atWater(id).list({ size: 5000 })
    // Looks at 33 overlapping windows, ten days apart. The oldest ends 320 days ago and begins 350
    // days ago, which stays within the 365 days that keepFishing reaches back.
    for (let end = now; end > now - 330 * dayMs; end -= 10 * dayMs) {
      const lately = caught.filter(({ fishTime }) => fishTime <= end && fishTime > end - 30 * dayMs)
      expect(
        new Set(lately.map(({ speciesId }) => speciesId)).size,
        `${name}, ${new Date(end)}`,
      ).toBeGreaterThanOrEqual(3)
    }
    for (const { speciesId, fishTime, place } of caught) {
      const { warmth, name: species } = speciesOfId(speciesId)!
      const water = skyAt(place!.position, new Date(fishTime)).waterTemperature
      // The first and last numbers of the warmth bound the water in which a species is caught,
      // with one degree of slack on either side.
      expect(water, species).toBeGreaterThan(warmth[0] - 1)
      expect(water, species).toBeLessThan(warmth[3] + 1)
    }
  }
})

test('the words of a hidden catch, and of those who talk about it, name no place', () => {
  const hidden = anglers.flatMap(({ id }) => catchesOf(id)).filter(({ showLocation }) => !showLocation)
  // Without enough hidden catches the loop would pass with little or nothing checked.
  expect(hidden.length).toBeGreaterThan(50)
  for (const { id, content } of hidden) {
    const said = server.comments.page(id, undefined, {}).map(comment => comment.content)
    const names = samplePlaces.filter(({ name }) => [content, ...said].join().includes(name))
    expect(names).toEqual([])
  }
})

test('a report of an outing has its catches, and one of a day at home has none', async () => {
  // The first angler is the one whose reports fish() reads when it plans the outings.
  const li = server.angler(anglers[0]!.id)
  const { records } = (await li.get('/v1/ai/weatherIndexReportPage', { currentPage: 1 })).data
  for (const { id, fishingStatus, fishNum } of records) {
    // Status 2 promises nothing: fish() neither skips such a day nor hands its plan to the outing.
    // Status 0 keeps the angler at home, and 1 passes the place and species on.
    if (fishingStatus === 2) continue
    expect(fishNum > 0).toBe(fishingStatus === 1)
    const { catchRecordList } = (await li.get('/v1/ai/getWeatherIndexReport', { id })).data
    expect(catchRecordList).toHaveLength(fishNum)
  }
})

test('the world goes on by the calendar, each day once', async () => {
  const count = () => anglers.reduce((sum, { id }) => sum + server.catches.ownOf({ id }).count(), 0)
  const before = count()
  await server.fishUntilNow()
  expect(count()).toBe(before)
  now += 14 * dayMs
  await server.fishUntilNow()
  const after = count()
  // Sixteen people over 14 days make 224 chances to go out, so this asks for roughly one catch in
  // four of them.
  expect(after).toBeGreaterThan(before + 60)
  // The clock stands still here, so a second call must not publish the same days again.
  await server.fishUntilNow()
  expect(count()).toBe(after)
})
