/** `npm run pictures`: every main screen, for whoever changes how something looks. */
import { test } from 'vitest'
import type { Phone } from './phone'
import { testWorld } from './world'

const world = testWorld()

/**
 * A road starts on whatever screen the one before it has left, and its promise resolves when the
 * next picture may be taken.
 */
type Road = (phone: Phone) => Promise<void>

const byAddress =
  (address: string, title: string): Road =>
  async phone => {
    await phone.open(address)
    await phone.see(title)
  }

/**
 * Going back comes first because the road before has ended on another place's page: 'spot' follows
 * 'tides', and 'water' follows 'spot'.
 */
const byName =
  (name: string, kind: string, told: string): Road =>
  async phone => {
    await phone.back()
    await phone.find(name, kind)
    await phone.see(told)
  }

/**
 * The order matters: 'tides' begins by going back from the page that 'moon' has opened. The name
 * becomes part of the picture's name, such as "375 moon".
 */
const roads: [name: string, road: Road][] = [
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
  ['spot', byName('演武大桥观景台', '', '今日推荐')],
  ['water', byName('坂头水库', '水域', '今日鱼口')],
  ['collection book', byAddress('/catch-collect', '我的鱼种图鉴')],
  ['settings', byAddress('/settings', '设置')],
  ['messages', byAddress('/messages', '消息通知')],
  ['ticket', byAddress('/ticket/create', '提交工单')],
  ['diary', byAddress('/my-catch', '我的渔获')],
  ['about', byAddress('/about', '关于')],
  ['workshop', byAddress('/workshop', '控件工坊')],
]

test.each([360, 375, 430])('screens %d wide', async width => {
  // Keeps the shape of 375 by 667: a width of 360 gives a height of 640, and 430 gives 765.
  const phone = await world.phone({ width, height: Math.round((width * 667) / 375), sharp: true })
  const take = async (name: string) => {
    // A quick machine has the page while the opening picture still stands before it.
    await phone.page.locator('#opening-picture').waitFor({ state: 'detached' })
    await phone.atRest()
    await phone.picture(`${width} ${name}`)
  }
  await phone.open()
  await phone.see('欢迎使用Ostrelle')
  await take('agreement')
  await phone.agree()
  // Without a login this tab shows the login page, so its picture has to be taken before `signIn`.
  await phone.tapTab('鱼情')
  await take('login')
  // Eight digits and a width of three make a number of eleven, another one for each width.
  await phone.signIn(`13900000${width}`)
  for (const [name, road] of roads) {
    await road(phone)
    await take(name)
  }
})
