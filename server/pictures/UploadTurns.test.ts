import { expect, test } from 'vitest'
import { UploadTurns } from './UploadTurns'

test('a fifth upload of one account is refused until another has ended, if only by failing', async () => {
  const turns = new UploadTurns()
  const failures: ((why: Error) => void)[] = []
  const running = [1, 2, 3, 4].map(() =>
    turns.run(10001, () => new Promise<never>((_, fail) => failures.push(fail))).catch(() => {}),
  )
  const upload = (userId?: number) => turns.run(userId, async () => 'stored')
  await expect(upload(10001)).rejects.toMatchObject({ status: 503 })
  expect([await upload(10002), await upload()]).toEqual(['stored', 'stored'])
  failures[0]!(new Error('The line broke'))
  await running[0]
  expect(await upload(10001)).toBe('stored')
})
