/*
 * Drives `Door` with a clock and a disk that the tests set by hand, so days pass without waiting.
 * `startDoor` gives each test a door with empty counts, and the numbers expected follow from
 * `limits`. Leaving a call adds the bytes it keeps to the day's sum; until then it counts as under
 * way.
 */
import { expect, test } from 'vitest'
import { Door } from './Door'

const line = '203.0.113.7'
const megabyte = 1e6

function startDoor() {
  const state = { clock: 0, hasRoom: true }
  const door = new Door(
    () => state.clock,
    () => state.hasRoom,
  )
  /** Sends photos one after the other until one is refused, and gives how many have come. */
  const send = (caller: { userId?: number; ip: string }, most: number) => {
    for (let count = 0; count < most; count++) {
      try {
        door.enter('photo', caller, megabyte)(megabyte)
      } catch {
        return count
      }
    }
    return most
  }
  return { state, door, send }
}

test('a guest fills no disk, and holds up neither other lines nor the members behind his own', () => {
  const { state, send } = startDoor()
  // Guests behind a line share 60 photos an hour, so the 61st is refused.
  expect(send({ ip: line }, 1000)).toBeLessThanOrEqual(60)
  expect(send({ ip: '203.0.113.8' }, 10)).toBe(10)
  expect(send({ ip: line, userId: 1 }, 1000)).toBe(1000)
  state.clock += 24 * 3_600_000
  expect(send({ ip: line }, 10)).toBe(10)
})

test('by IPv6 a guest has many addresses, and still counts as one', () => {
  const { send } = startDoor()
  const [here, there] = ['2001:db8:1::1', '2001:db8:1:2:3:4:5:6']
  // Both addresses shorten to `2001:db8:1`, so the first takes all 60 and the second gets none.
  expect(send({ ip: here }, 100) + send({ ip: there }, 100)).toBe(60)
})

test('on a disk that is nearly full there is room for a few photos of each', () => {
  const { state, send } = startDoor()
  state.hasRoom = false
  // Without room, 2% of a member's 5000 MB is left to him: the 101st photo is refused.
  expect(send({ ip: line, userId: 1 }, 1000)).toBeLessThan(200)
  expect(send({ ip: '203.0.113.8', userId: 2 }, 10)).toBe(10)
})

test('nobody buries the map under catches, and one who was offline for a month sends all of his', () => {
  const { state, door } = startDoor()
  const publish = () => door.enter('catch', { ip: line, userId: 1 })(0)
  for (let i = 0; i < 500; i++) publish()
  state.clock += 23 * 3_600_000
  expect(publish).toThrow('今天提交的内容太多，请明天再试')
  state.clock += 3_600_000
  publish()
})

test('messages that cost money are counted for all behind a line, as anybody may sign in there', () => {
  const { door } = startDoor()
  // Odd ones are members and even ones guests, yet all add to the line's sum: user 7 is refused
  // after a single call of his own.
  for (let i = 0; i < 600; i++) door.enter('code', { ip: line, userId: i % 2 ? i : undefined })(0)
  expect(() => door.enter('code', { ip: line, userId: 7 })).toThrow('操作过于频繁，请稍后再试')
  door.enter('code', { ip: '203.0.113.8' })
})

test('what is under way counts until it is over, if only by failing', () => {
  const { door } = startDoor()
  const enter = (userId: number) => door.enter('photo', { ip: line, userId }, 15 * megabyte)
  // Twice 15 MB fits into the 32 allowed at once; a third would make 45.
  const [leave] = [enter(1), enter(1)]
  expect(() => enter(1)).toThrow('同时提交的内容太多，请稍后重试')
  enter(2)
  leave!(0)
  enter(1)
})

test('an answer that is larger than all that may be under way goes out alone', () => {
  const { door } = startDoor()
  // 150 MB is three times what may be under way, and passes only while he has nothing else there.
  const answer = () => door.enter('answer', { ip: line, userId: 1 }, 150 * megabyte)
  const leave = answer()
  expect(answer).toThrow('同时提交的内容太多，请稍后重试')
  leave(0)
  answer()
})

test('a pest buries nobody under comments, and a talk among friends goes on', () => {
  const { state, door } = startDoor()
  const write = (userId: number) => door.enter('words', { ip: line, userId })(0)
  for (let i = 0; i < 120; i++) write(1)
  expect(() => write(1)).toThrow('操作过于频繁，请稍后再试')
  write(2)
  state.clock += 3_600_000
  write(1)
})
