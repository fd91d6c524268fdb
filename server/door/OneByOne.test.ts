import { expect, test } from 'vitest'
import { OneByOne } from './OneByOne'

test('whoever asks for much that is costly holds others up by one thing', async () => {
  const oneByOne = new OneByOne()
  const answered: string[] = []
  const ask = async (name: string, milliseconds: number) => {
    await oneByOne.turnOf(name[0]!)
    const begun = performance.now()
    while (performance.now() < begun + milliseconds);
    answered.push(name)
  }
  await Promise.all([
    ...['a1', 'a2', 'a3', 'a4'].map(name => ask(name, 50)),
    ...['b1', 'b2', 'b3'].map(name => ask(name, 0)),
  ])
  expect(answered).toEqual(['a1', 'b1', 'b2', 'b3', 'a2', 'a3', 'a4'])
})
