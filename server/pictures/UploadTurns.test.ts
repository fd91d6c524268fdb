/*
 * Runs pretended uploads through UploadTurns to check its two limits: uploads under way at once,
 * and those stored within an hour.
 */
import { expect, test } from 'vitest'
import { UploadTurns } from './UploadTurns'

const ip = '203.0.113.7'

test('a fifth upload of one account is refused until another has ended, if only by failing', async () => {
  const turns = new UploadTurns(Date.now)
  const failures: ((why: Error) => void)[] = []
  // The run method calls the upload before it first waits, so all four count and failures is full
  // when map returns.
  const running = [1, 2, 3, 4].map(() =>
    turns
      .run({ userId: 10001, ip }, () => new Promise<never>((_, fail) => failures.push(fail)))
      .catch(() => {}),
  )
  const upload = (userId?: number) => turns.run({ userId, ip }, async () => 'stored')
  await expect(upload(10001)).rejects.toMatchObject({ status: 503 })
  expect([await upload(10002), await upload()]).toEqual(['stored', 'stored'])
  failures[0]!(new Error('The line broke'))
  // Waits until the finally block has lowered the count from 4 to 3.
  await running[0]
  expect(await upload(10001)).toBe('stored')
})

test('within an hour a stranger sends a few photos and a user many, and others are not held up', async () => {
  let clock = 0
  const turns = new UploadTurns(() => clock)
  const stored = async (sender: { userId?: number; ip: string }, tries: number) => {
    let count = 0
    for (let i = 0; i < tries; i++) {
      clock += 1000
      // Refused tries never reach count++, so only admitted uploads are counted.
      await turns.run(sender, async () => count++).catch(() => undefined)
    }
    return count
  }
  expect([await stored({ ip }, 100), await stored({ userId: 10001, ip }, 100)]).toEqual([20, 100])
  expect(await stored({ ip: '203.0.113.8' }, 10)).toBe(10)
  clock += 3_600_000
  expect(await stored({ ip }, 1)).toBe(1)
})
