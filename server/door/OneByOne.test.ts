/*
 * Checks the order in which `OneByOne` gives turns when each one takes a known time. A digit at
 * the end of a name only numbers the requests of one caller.
 */
import { expect, test } from 'vitest'
import { OneByOne } from './OneByOne'

const startThread = () => {
  const oneByOne = new OneByOne()
  const answered: string[] = []
  const ask = async (name: string, milliseconds: number) => {
    await oneByOne.turnOf(name.replace(/\d$/, ''))
    const begun = performance.now()
    // Keeps the thread busy, as turns are measured by its time: a timer would leave it free for
    // others.
    while (performance.now() < begun + milliseconds);
    answered.push(name)
  }
  return { answered, ask }
}

test('whoever asks for much that is costly holds others up by one thing', async () => {
  const { answered, ask } = startThread()
  await Promise.all([
    ...['a1', 'a2', 'a3', 'a4'].map(name => ask(name, 50)),
    ...['b1', 'b2', 'b3'].map(name => ask(name, 0)),
  ])
  expect(answered).toEqual(['a1', 'b1', 'b2', 'b3', 'a2', 'a3', 'a4'])
})

test('whoever has had a little more than others waits only for a while, however many new ones come', async () => {
  const { answered, ask } = startThread()
  const newcomers = Array.from({ length: 3 }, async (_, line) => {
    for (let i = 0; i < 100; i++) await ask(`${line} of ${i}, a`, 1)
  })
  // After `b1` its caller has spent 20 ms, but newcomers begin at the level, which rises with each
  // turn until they no longer go first.
  await Promise.all([ask('b1', 20), ask('b2', 0), ...newcomers])
  expect(answered.indexOf('b2')).toBeLessThan(150)
})
