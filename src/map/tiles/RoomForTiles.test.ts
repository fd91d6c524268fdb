/*
 * Runs `RoomForTiles` against a simulated phone whose free room is a plain counter, so that the
 * number of calls to `letGo` shows how often room was made. The first spare never has anything to
 * give, which makes each search go on to the second.
 */
import { expect, test, vi } from 'vitest'
import { RoomForTiles } from './RoomForTiles'

/** A phone with room for so many tiles, of which some may go for new ones. */
function phone({ room, spare }: { room: number; spare: number }) {
  const letGo = vi.fn(async () => {
    if (spare === 0) return false
    spare--
    room += 2
    return true
  })
  const put = async () => {
    if (room === 0) throw new DOMException('Quota exceeded.', 'QuotaExceededError')
    room--
  }
  const tiles = new RoomForTiles([async () => false, letGo])
  const keep = (count: number) => Promise.all(Array.from({ length: count }, () => tiles.keep(put)))
  return { tiles, keep, letGo, left: () => spare }
}

test('a full phone lets go of something for new tiles, only as much as they need', async () => {
  // The first tile takes the only room. The other two fail together and share one call of `letGo`,
  // whose 2 places suffice for both.
  const { tiles, keep, letGo, left } = phone({ room: 1, spare: 5 })
  await keep(3)
  expect([tiles.isLacking, letGo.mock.calls.length, left()]).toEqual([false, 1, 4])
})

test('the user hears of it when nothing can go, until there is room again', async () => {
  const { tiles, keep } = phone({ room: 0, spare: 0 })
  await keep(9)
  expect(tiles.isLacking).toBe(true)
  await tiles.keep(async () => {})
  expect(tiles.isLacking).toBe(false)
})

test('no more goes than once or twice where that makes no room', async () => {
  const letGo = vi.fn(async () => true)
  const tiles = new RoomForTiles([async () => false, letGo])
  const refuse = () => Promise.reject(new DOMException('', 'QuotaExceededError'))
  // The first tile uses up both attempts, one for each spare; the other 19 find `vain` at its
  // limit.
  for (let tile = 0; tile < 20; tile++) await tiles.keep(refuse)
  expect([tiles.isLacking, letGo.mock.calls.length]).toEqual([true, 2])
})
