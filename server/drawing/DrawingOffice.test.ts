import { expect, test } from 'vitest'
import { DrawingOffice } from './DrawingOffice'

test('callers take turns, nobody’s first order waits for all later ones, and dropped ones are not drawn', async () => {
  const drawings = new URL(
    'data:text/javascript,export const draw = async text => new TextEncoder().encode(text)',
  )
  const office = new DrawingOffice<string>(drawings, 1)
  const drawn: string[] = []
  const order = (text: string, isWanted = true) =>
    office
      .draw(text, text[0], () => isWanted)
      .then(
        picture => drawn.push(String(picture)),
        error => drawn.push(error.message),
      )
  // All of them come before the thread is ready.
  const asked = ['a1', 'a2', 'a3', 'a4', 'a5', 'b1', 'b2'].map(text => order(text, text !== 'a5'))
  await Promise.all(asked)
  expect(drawn).toEqual(['请求已中断', 'a4', 'b2', 'a1', 'b1', 'a3', 'a2'])
  await office.close()
})
