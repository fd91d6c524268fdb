/*
 * Tests the office with real painter processes, which load two small drawings from a module inside
 * a data URL. With room for one painter, orders queue up, and the process id in a drawn text tells
 * which painter drew it.
 */
import { expect, test, vi } from 'vitest'
import { DrawingOffice } from './DrawingOffice'

const drawings = new URL(
  `data:text/javascript,export const drawings = {
    written: text => text + ' by ' + process.pid,
    deadly: () => process.exit(),
  }`,
)
const officeWith = (patience?: number) =>
  new DrawingOffice<{ written(text: string): string; deadly(): string }>(drawings, 1, patience)

test('what nobody waits for any more is not drawn', async () => {
  const office = officeWith()
  // All of them come before the painter is ready.
  const orders = ['a', 'b', 'c'].map(text => office.draw(['written', text], () => text !== 'b'))
  // Once the painter is ready, the office asks about each order in turn: b is rejected without
  // being sent, and c still gets drawn.
  const drawn = await Promise.allSettled(orders)
  expect(drawn.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled'])
  office.close()
})

test('a painter without work gives its memory back, and the next order finds another', async () => {
  const office = officeWith(1)
  const first = await office.draw(['written', 'a'])
  // Each try is an order too and starts the patience of 1 ms again, so the painter can only end
  // between two tries.
  await vi.waitFor(async () => expect(await office.draw(['written', 'a'])).not.toBe(first))
  office.close()
})

test('a picture that ends its painter takes no other along', async () => {
  const office = officeWith()
  const deadly = office.draw(['deadly'])
  const next = office.draw(['written', 'a'])
  await expect(deadly).rejects.toMatchObject({ status: 503 })
  expect(await next).toMatch(/^a by/)
  office.close()
})
