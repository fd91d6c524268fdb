/*
 * Checks the store of catches and the answer that shows one of them, on a test server whose clock
 * stands still. Catches are published directly into the store and then read back as lists, or as a
 * guest, another angler and the author get them. The tests share one server, so counts are
 * compared with those taken before.
 */
import { afterAll, expect, test } from 'vitest'
import { dayMs, hourMs } from '../../src/base/chinaTime'
import { wgs84 } from '../../src/base/coordinates'
import { startTestServer } from '../server.testing'
import { CatchWeather } from './CatchWeather'
import type { NewCatch } from './catches'

const now = Date.parse('2026-07-20T10:20:00+08:00')
const server = await startTestServer({ now: () => now })
afterAll(() => server.close())
const [li, wang] = [10002, 10003]

const aCatch = (more: Partial<NewCatch> = {}): NewCatch => ({
  userId: li,
  speciesId: '101',
  // Far from the waters of the sample anglers.
  position: wgs84(31.2, 120.2),
  fishTime: now - hourMs,
  fishWeight: 0.1,
  ...more,
})
/**
 * Publishes a catch just to learn which water lies at that position. It stays there, so it is part
 * of the count taken before.
 */
const water = () =>
  server.catches.atWater(server.catches.find(server.catches.publish(aCatch()))!.place!.waterId!)

test('one book: what is published counts by water, species, angler and day, and once deleted nowhere', () => {
  const lake = water()
  const before = lake.count()
  const ids = [
    server.catches.publish(aCatch({ speciesId: '102', fishWeight: 9 })),
    server.catches.publish(aCatch({ speciesId: '102', fishTime: now - 2 * dayMs, userId: wang })),
    server.catches.publish(aCatch({ speciesId: '102', fishTime: now - 30 * dayMs })),
  ]
  // Today is one of the days: 30 days back from 20 July begin on 21 June. The catch of 20 June is
  // therefore left out, and only the first falls on today.
  expect([lake.count(), lake.count(30), lake.count(1)]).toEqual([before + 3, before + 2, before + 1])
  expect(lake.perSpecies(30)[0]).toEqual({
    speciesId: '102',
    total: 2,
    days: [
      { day: '2026-07-18', count: 1 },
      { day: '2026-07-20', count: 1 },
    ],
  })
  expect(lake.anglers(30)).toContainEqual({ userId: wang, catches: 1, days: 1 })
  // Nobody has ever seen such a fish.
  ids.push(server.catches.publish(aCatch({ speciesId: '102', fishWeight: 9999 })))
  // The fish of 9999 would lead this list if its weight were believed; the one of 9 is left as the
  // only big one.
  expect(lake.list({ order: 'heaviest', bigOnly: true }).map(({ id }) => id)).toEqual([ids[0]])
  for (const id of ids) server.catches.remove(id)
  expect(lake.count()).toBe(before)
})

test('a catch tells others only what its author shows', async () => {
  const detail = async (id: number, viewer = server.guest) =>
    (await viewer.get('/v1/catch/getCatchDetail', { id })).data
  // The same catch three times: open to all, with its place hidden, and not shared at all.
  const [open, hidden, own] = [{}, { showLocation: false }, { isShared: false }].map(more =>
    server.catches.publish(aCatch({ ...more, address: '三号码头', waterDepth: 3 })),
  ) as [number, number, number]

  expect(await detail(open)).toMatchObject({ address: '三号码头', lat: expect.any(Number), fishName: '鲫鱼' })
  // Searches the whole answer as text, so that the place can't slip out through some other field.
  // The depth of the water counts as part of it.
  expect(JSON.stringify(await detail(hidden))).not.toMatch(/三号码头|"lat|"adName|depth/i)
  expect(await detail(hidden)).toMatchObject({ city: '苏州市', weather: { waterOxygen: expect.any(Number) } })
  expect(await detail(hidden, server.angler(li))).toMatchObject({ address: '三号码头' })
  expect([await detail(own), await detail(own, server.angler(wang))]).toEqual([null, null])
  expect(await detail(own, server.angler(li))).toMatchObject({ address: '三号码头' })
})

test('by nothing in its answer can others tell where in the city a hidden catch was made', async () => {
  const answers = await Promise.all(
    ['白城礁石', '澳头渔港外堤', '汀溪山水钓场'].map(async name => {
      // Three places in one city. With the same clock, fish and photo, the answers could differ
      // only by the place.
      const { position } = server.places.all().find(place => place.name === name)!
      const id = server.catches.publish(
        aCatch({ position, showLocation: false, photos: ['/files/catch-101x1.jpg'] }),
      )
      const { data } = await server.guest.get('/v1/catch/getCatchDetail', { id })
      // The ids differ by nature and are blanked before the answers are compared as a whole,
      // weather included.
      return { ...data, id: '', catchId: '' }
    }),
  )
  expect(answers[0]).toMatchObject({ city: '厦门市', weather: { score: expect.any(Number) } })
  expect(answers[1]).toEqual(answers[0])
  expect(answers[2]).toEqual(answers[0])
})

test('whoever looks at a catch while it is deleted still gets its weather', async () => {
  const id = server.catches.publish(aCatch({}))
  const caught = server.catches.find(id)!
  // Inherits everything from the server's nature but these two properties. Its `sky` deletes the
  // catch before it answers, which puts the deletion in the middle of working out the weather.
  const nature = Object.create(server.nature, {
    isMadeUp: { value: false },
    sky: {
      value: (...about: Parameters<typeof server.nature.sky>) => {
        server.catches.remove(id)
        return server.nature.sky(...about)
      },
    },
  })
  expect(await new CatchWeather(server.database, nature).of(caught)).toMatchObject({
    hours: expect.any(String),
  })
})
