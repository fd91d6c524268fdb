/*
 * Fills both slots of one caller: his third begins only when `leave` hands a slot on, while
 * another caller has slots of his own.
 */
import { expect, test } from 'vitest'
import { Slots } from './Slots'

test('a caller’s next ones begin when his first are over, and nobody else waits', async () => {
  const slots = new Slots(2)
  const begun: string[] = []
  const enter = (name: string) => slots.enter(name[0]!).then(() => begun.push(name))
  await Promise.all([enter('a1'), enter('a2'), enter('b1')])
  const last = enter('a3')
  expect(begun).toEqual(['a1', 'a2', 'b1'])
  slots.leave('a')
  await last
  expect(begun.at(-1)).toBe('a3')
})
