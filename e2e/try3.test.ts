/*
 * Takes pictures of station pages and the settings at a chosen moment, by default a morning in
 * August 2027. It starts its own server with a shifted clock instead of using the shared world,
 * and start has to run before a phone is made, since it sets the address.
 */
import { fileURLToPath } from 'node:url'
import { afterAll, test } from 'vitest'
import { buildApp } from '../server/app'
import { Phones } from './phones'
process.env.TZ = 'Asia/Shanghai'
class World extends Phones {
  server: any
  async start(moment: string) {
    // A fixed distance, so the clock keeps running: started at 07:00 for 08:10, it is 70 minutes
    // ahead and shows 08:11 a minute later.
    const ahead = new Date(moment).getTime() - Date.now()
    this.server = await buildApp({
      sampleWorld: true,
      appFolder: fileURLToPath(new URL('../dist', import.meta.url)),
      drawingsFolder: fileURLToPath(new URL('../data/test', import.meta.url)),
      now: () => Date.now() + ahead,
    })
    this.server.app.addHook('onRequest', async (_: any, reply: any) => {
      // Answers carry the shifted time too, so a reader of this header agrees with the server's
      // own clock.
      reply.header('Date', new Date(Date.now() + ahead).toUTCString())
    })
    // Port 0 lets the system pick a free one.
    this.address = await this.server.app.listen({ port: 0, host: '127.0.0.1' })
  }
}
const world = new World()
// The phones go first, while their server still answers.
afterAll(async () => { await world.close(); await world.server.app.close() })
test('others', async () => {
  await world.start(process.env.AT ?? '2027-08-18T08:10:00+08:00')
  const phone = await world.phone({ width: 375, height: 667 })
  const take = async (what: string) => { await phone.atRest(); await phone.picture(`others/${what}`) }
  await phone.startSignedIn('13800000001')
  await phone.tapTab('地图')
  await phone.find('演武大桥', '')
  await phone.page.waitForTimeout(1500)
  await take('bridge')
  await phone.back()
  await phone.tapTab('地图')
  await phone.find('浦南', '')
  await phone.page.waitForTimeout(1500)
  await take('level')
  await phone.back()
  await phone.tapTab('地图')
  await phone.find('厦门', '潮汐观测站')
  await phone.see('每日潮汐极值')
  await phone.page.getByText('逐小时数据').scrollIntoViewIfNeeded()
  await take('table')
  await phone.page.getByText(/^明$/).first().click()
  await phone.page.waitForTimeout(1500)
  await take('tomorrow')
  await phone.back()
  // largest letters
  await phone.open('/settings')
  await phone.see('设置')
  await take('settings')
  if (phone.errors.length) console.log(phone.errors)
}, 300000)
