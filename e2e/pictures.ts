/** `npm run pictures`: every main screen, for whoever changes how something looks. */
import { test } from 'vitest'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

const roads: [name: string, road: (phone: Phone) => Promise<void>][] = [
  ['map', async phone => phone.tapTab('地图')],
  ['toolbox', async phone => phone.tapTab('工具箱')],
  ['weather', async phone => phone.tapTab('天气')],
  ['fish', async phone => phone.tapTab('鱼情')],
  ['mine', async phone => phone.tapTab('我的')],
  [
    'moon',
    async phone => {
      await phone.tapTab('工具箱')
      await phone.tap('月相')
    },
  ],
  [
    'tides',
    async phone => {
      await phone.back()
      await phone.tapTab('地图')
      await phone.find('厦门', '潮汐观测站')
      await phone.see('每日潮汐极值')
    },
  ],
  ['collection book', async phone => phone.open('/catch-collect')],
  ['settings', async phone => phone.open('/settings')],
  ['messages', async phone => phone.open('/messages')],
  ['ticket', async phone => phone.open('/ticket/create')],
  ['diary', async phone => phone.open('/my-catch')],
  ['about', async phone => phone.open('/about')],
  ['workshop', async phone => phone.open('/workshop')],
]

test.each([360, 375, 430])('screens %d wide', async width => {
  const phone = await world.phone({ width, height: Math.round((width * 667) / 375), sharp: true })
  const take = async (name: string) => {
    await phone.atRest()
    await phone.picture(`${width} ${name}`)
  }
  await phone.open()
  await phone.see('欢迎使用Ostrelle')
  await take('agreement')
  await phone.agree()
  await phone.tapTab('鱼情')
  await take('login')
  await phone.signIn(`13900000${width}`)
  for (const [name, road] of roads) {
    await road(phone)
    await take(name)
  }
})
