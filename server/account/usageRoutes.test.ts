/*
 * Sends usage titles through the real route, then writes the same titles into the table uncleaned
 * and runs the upgrade over them, expecting the same cleaned list both times.
 */
import { expect, test } from 'vitest'
import { startTestServer } from '../server.testing'
import { usageRoutes } from './usageRoutes'

test('what is known of the use names neither secret places nor what was searched for', async () => {
  const server = await startTestServer()
  const { database, guest } = server
  // Sent title to stored title. A name may itself hold "|文件夹=" and a line break, so it ends only
  // at the last such part.
  const titles = {
    '来源=地图长按|结果=成功|名称=黑鲷窝子|文件夹=f1': '来源=地图长按|结果=成功|文件夹=f1',
    '来源=地图长按|结果=成功|名称=黑鲷|文件夹=窝子\n北礁|文件夹=f1': '来源=地图长按|结果=成功|文件夹=f1',
    [`类型=测距离|结果=成功|名称=${'礁'.repeat(600)}`]: '类型=测距离|结果=成功',
    '地图搜索:老王家|结果:9|后面|结果:2': '地图搜索|结果:2',
    'tab=map|source=start': 'tab=map|source=start',
  }
  const stored = () => database.all<{ title: string }>('SELECT title FROM usage_events').map(row => row.title)
  for (const title of Object.keys(titles)) await guest.post('/v1/users/appLog', { action: 'a', title })
  expect(stored()).toEqual(Object.values(titles))

  // A server before this one kept them.
  database.run('DELETE FROM usage_events')
  for (const title of Object.keys(titles))
    database.run("INSERT INTO usage_events VALUES ('a', ?, NULL, 0)", title.slice(0, 500))
  // Back at 2, only the third step, forgetOwnWords, runs again.
  database.run("UPDATE table_versions SET version = 2 WHERE name = 'usage'")
  // The empty post keeps the route from being registered twice, which Fastify refuses.
  usageRoutes({ ...server, api: { post: () => undefined } as never })
  expect(stored()).toEqual(Object.values(titles))
  await server.close()
})
