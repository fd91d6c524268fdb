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

test('callers take turns, nobody’s first order waits for all later ones, and dropped ones are not drawn', async () => {
  const office = officeWith()
  const drawn: string[] = []
  const order = (text: string, isWanted = true) =>
    office.draw(['written', text], { caller: text[0], isWanted: () => isWanted }).then(
      picture => drawn.push(picture.slice(0, 2)),
      error => drawn.push(error.message),
    )
  // All of them come before the painter is ready.
  const asked = ['a1', 'a2', 'a3', 'a4', 'a5', 'b1', 'b2'].map(text => order(text, text !== 'a5'))
  await Promise.all(asked)
  expect(drawn).toEqual(['请求已中断', 'a4', 'b2', 'a1', 'b1', 'a3', 'a2'])
  office.close()
})

test('a painter without work gives its memory back, and the next order finds another', async () => {
  const office = officeWith(1)
  const first = await office.draw(['written', 'a'])
  await vi.waitFor(async () => expect(await office.draw(['written', 'a'])).not.toBe(first))
  office.close()
})

test('a picture that ends its painter takes no other along', async () => {
  const office = officeWith()
  const deadly = office.draw(['deadly'])
  const next = office.draw(['written', 'a'], { caller: 'b' })
  await expect(deadly).rejects.toMatchObject({ status: 503 })
  expect(await next).toMatch(/^a by/)
  office.close()
})
