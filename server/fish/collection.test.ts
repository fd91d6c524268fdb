/*
 * Publishes catches straight into a test server and reads the collection book back through its
 * route, as one angler sees it. The tests share the server and what was published before, so their
 * order counts: the second needs species that this angler hasn't caught yet, and the last gives
 * him thirty at once. A second angler supplies the catches that tell where a missing species
 * lives.
 */
import { afterAll, expect, test } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { levelOf, readCollectionBook } from '../../src/fish/collection/collectionBook'
import { anglerLevel } from '../catches/catchAnswers'
import { startTestServer } from '../server.testing'
import { catchableSpecies } from '../world/fish/fish'

const server = await startTestServer({ sampleWorld: false })
afterAll(() => server.close())

const addAngler = (number: number) =>
  server.users.add({ nickName: `钓友${number}` }, 'phone', `1390000000${number}`).id
const [mine, others] = [addAngler(1), addAngler(2)]
const me = server.angler(mine)

const publish = (userId: number, speciesId: string, more = {}) =>
  server.catches.publish({ userId, speciesId, position: wgs84(24.45, 118.08), fishTime: Date.now(), ...more })

const protectedSpecies = '401'

async function book() {
  const { data } = await me.get('/v1/catch/getFishCollectionBookData')
  const entries: { fish: { id: string } }[] = [...data.generalList, ...data.rarelList]
  return { ...data, of: (id: string) => entries.find(({ fish }) => fish.id === id) }
}

test('a catch unlocks its species and raises its number; a deleted one takes it back', async () => {
  expect(await book()).toMatchObject({ existFishNum: 0, rareFishNum: 0 })
  const [first, second] = [publish(mine, '101'), publish(mine, '101', { isShared: false })]
  publish(mine, '207')
  // Two catches of 101 make one species in the book, and the one that isn't shared counts for its
  // owner as well.
  expect(await book()).toMatchObject({ existFishNum: 1, rareFishNum: 1 })
  expect((await book()).of('101')).toMatchObject({ num: 2, unlock: true })
  server.catches.remove(first)
  expect((await book()).of('101')).toMatchObject({ num: 1, unlock: true })
  server.catches.remove(second)
  expect((await book()).of('101')).toMatchObject({ num: 0, unlock: false })
})

test('a missing species is said to live where others show that they caught it, a protected one nowhere', async () => {
  publish(others, '102')
  publish(others, '103', { showLocation: false })
  publish(others, '104', { isShared: false })
  publish(others, protectedSpecies)
  const { of } = await book()
  // Only 102 is both shared and shown with its place. Hiding the location or not sharing the catch
  // each suffices to leave the address empty.
  expect(['102', '103', '104'].map(of)).toMatchObject([
    { unlock: false, recentAddress: '思明区' },
    { recentAddress: null },
    { recentAddress: null },
  ])
  expect(of(protectedSpecies)).toBeUndefined()
})

test('an angler has the level of his collection book beside his catches, too', async () => {
  const levels = async () => {
    const { data } = await me.get('/v1/catch/getFishCollectionBookData')
    // The first level is worked out from the answer as the phone reads it, the second by the
    // server from the catches. Both must agree before and after the thirty species.
    return [levelOf(readCollectionBook(data)!).level, anglerLevel(server, mine)]
  }
  publish(mine, '101')
  expect(await levels()).toEqual([1, 1])
  for (const species of catchableSpecies.slice(0, 30)) publish(mine, species.id, { isShared: false })
  expect(await levels()).toEqual([3, 3])
})
