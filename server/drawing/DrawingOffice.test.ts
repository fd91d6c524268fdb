import { once } from 'node:events'
import type { Worker } from 'node:worker_threads'
import { expect, test } from 'vitest'
import { DrawingOffice } from './DrawingOffice'

const drawings = new URL(
  'data:text/javascript,export const draw = async text => new TextEncoder().encode(text)',
)

test('callers take turns, nobody’s first order waits for all later ones, and dropped ones are not drawn', async () => {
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

test('a thread without work gives its memory back, and the next order finds another', async () => {
  const office = new DrawingOffice<string>(drawings, 1, 1)
  const [first] = await Promise.all([once(process, 'worker'), office.draw('a')])
  await ended(first[0])
  expect(String(await office.draw('b'))).toBe('b')
  await office.close()
})

const ended = (thread: Worker) => thread.threadId === -1 || once(thread, 'exit')
