import { afterAll, beforeAll, expect, test } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { startTestServer } from '../server.testing'
import { runClubCommand } from './runClubCommand'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer({ sampleWorld: false })
  const names = ['老林', '老林头', '海鸥']
  names.forEach(
    (nickName, i) => void server.users.add({ id: i + 1, nickName }, 'phone', `1390000000${i + 1}`),
  )
})
afterAll(() => server.close())

const run = (line: string) => runClubCommand(server.database, server, line.split(' '))

test('an operator finds people by phone, number or name, and gives and takes their roles', () => {
  run('admin 13900000001')
  run('staff 2')
  server.anglers.silence(3, 'banned')
  expect(run('find 老').split('\n')).toEqual([
    'member 2 老林头 13900000002 staff',
    'member 1 老林 13900000001 admin',
  ])
  expect(run('find 3')).toBe('member 3 海鸥 13900000003 banned')
  run('admin 老林 off')
  run('staff 老林头 off')
  run('pardon 海鸥')
  expect(run('find 老').split('\n')).toEqual(['member 2 老林头 13900000002', 'member 1 老林 13900000001'])
  expect(server.anglers.silenceOf(3)).toBeUndefined()
  for (const [line, reason] of [
    ['admin 老', 'Nobody is called "老"'],
    ['delete comment 7', 'There is no comment 7'],
    ['delete 老林', 'Say what to do'],
    ['find', 'Say what to do'],
  ] as const)
    expect(() => run(line)).toThrow(reason)
})

test('an operator removes rude words, and a member with all that is his', () => {
  const caught = { speciesId: '101', position: wgs84(31.2, 120.2), fishTime: 0 }
  const catchId = server.catches.publish({ userId: 1, ...caught })
  server.catches.publish({ userId: 3, ...caught })
  server.comments.add({ catchId, userId: 3, content: '一派胡言' })
  server.reviews.add({ placeId: 100001, userId: 3, rating: 1, content: '老板胡言乱语' })
  expect(run('find 胡言')).toBe('comment 1 by 海鸥: 一派胡言\nreview 1 by 海鸥: 老板胡言乱语')
  run('delete comment 1')
  run('delete review 1')
  expect(run('find 胡言')).toBe('Nothing is found.')
  run('delete member 海鸥')
  expect(server.database.all('SELECT user_id AS userId FROM catches')).toEqual([{ userId: 1 }])
})
