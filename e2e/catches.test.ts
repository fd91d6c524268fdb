/*
 * Plays three scenarios in browser pages that share one test world. Two of them put a catch
 * straight into the world and use the id that comes back, so no phone has to publish it first. The
 * third swaps the server's answer for one article and checks what is left of its markup on the
 * page. Each scenario ends by expecting that its phone has collected no errors.
 */
import { expect, test } from 'vitest'
import { wgs84 } from '../src/base/coordinates'
import { testWorld } from './world'

const world = testWorld()

test('a catch on the map takes a praise and a comment, and is there without a network', async () => {
  const position = { latitude: 24.385, longitude: 118.165 }
  const id = world.publishCatch({
    userId: 10002,
    speciesId: '301',
    position: wgs84(position.latitude, position.longitude),
    fishTime: Date.now() - 3_600_000,
    content: '涨潮前半小时开口',
  })
  const phone = await world.phone({ position })
  await phone.startSignedIn('13800000005')
  await phone.tapTab('地图')
  // The phone stands at the very position of the catch, so the catch is tapped without any offset.
  const openCatch = () => phone.tapMap({ right: 0, down: 0 }, '涨潮前半小时开口')
  await openCatch()
  await phone.see('捕获时指数')
  await phone.tap('点赞')
  await phone.see('点赞成功 经验+1')
  await phone.tap('快来抢沙发！')
  await phone.type('评论给环岛路阿海...', '用什么饵？')
  await phone.tap('发送')
  await phone.see('共 1 条评论')
  await phone.back()

  // The locator is looked up only when its text is read, after the catch has been opened again. It
  // finds a pressed button alone, so the praise must have outlasted the closing.
  const praised = phone.page.getByRole('button', { name: '点赞', pressed: true })
  await openCatch()
  await phone.see('用什么饵？')
  expect(await praised.textContent()).toBe('1')

  // This has to come before the network goes, as the post is then opened by its address.
  await phone.filesKept()
  await phone.network(false)
  await phone.open(`/quan/post-detail?detailId=${id}`)
  await phone.see(/显示的是 .* 的数据/)
  await phone.see('涨潮前半小时开口')
  expect(phone.errors).toEqual([])
})

test('a guest reads a catch, and goes on with his comment after the login', async () => {
  const id = world.publishCatch({
    userId: 10003,
    speciesId: '302',
    position: wgs84(24.385, 118.165),
    fishTime: Date.now() - 7_200_000,
  })
  const phone = await world.phone()
  await phone.startAnew()
  await phone.open(`/quan/post-detail?detailId=${id}`)
  await phone.tap('评论')
  // The guest's tap is not repeated after the login: the comment field has to be there by itself.
  await phone.signIn('13800000006')
  await phone.type('评论给集美小潮...', '好鱼')
  await phone.tap('发送')
  await phone.see('评论成功 经验+2')
  await phone.see('共 1 条评论')
  expect(phone.errors).toEqual([])
})

const hostile = `
  <h2 onmouseover="hacked = 1">安全须知</h2>
  <script>hacked = 1</script><img src="/none.jpg" onerror="hacked = 1"><iframe src="/"></iframe>
  <style>header { display: none }</style><form><input autofocus><button>提交</button></form>
  <a href="javascript:hacked = 1">点我</a> <a href="/settings">或者我</a>
  <div style="position: fixed; inset: -9999px; z-index: 99999; background: red">全屏广告</div>`

test('an article runs nothing, covers nothing and leads nowhere else', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  const json = { code: 100, msg: '', data: { title: '公告', content: hostile } }
  await phone.page.route('**/v1/news/detail/*', route => route.fulfill({ json }))
  await phone.open('/me/group')
  await phone.see('公告')
  await phone.see('安全须知')
  // The event goes straight to the link, so it arrives even if something lies over it.
  for (const link of ['点我', '或者我']) await phone.page.getByText(link).dispatchEvent('click')
  expect(await phone.page.locator('article :is(script, iframe, style, form, input, button)').count()).toBe(0)
  // Every script and handler in the text sets the same global, so one look covers them all.
  expect(await phone.page.evaluate(() => 'hacked' in window)).toBe(false)
  await phone.tap('返回')
  await phone.gone('公告')
  expect(phone.errors).toEqual([])
})
