/*
 * Reads tides and the moon as a user does, by tapping a curve, changing days and swiping. One test
 * measures the layout in the page itself, at a narrow width with large letters, and reports the
 * words that collide. The days carry aria-current, which tells the tests which one is chosen.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('a station is found, its hours follow the finger, and a seen day needs no network', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.find('厦门', '潮汐观测站')
  await phone.see('每日潮汐极值')

  const curve = phone.page.getByRole('img', { name: '潮高曲线' })
  const { width, height } = await phone.boxAtRest(curve)
  await phone.tap(curve, { x: 1, y: height / 2 })
  await phone.see('时间 00:00')
  // Noon lies at 0.45 of the width, not at half: the hours don't fill the whole picture.
  await phone.tap(curve, { x: width * 0.45, y: height / 2 })
  await phone.see('时间 12:00')

  await phone.tap(/^明/)
  await phone.see(/^钓点评估/)
  await phone.see(/最高 [3-6]\.\d\d m/)
  // Today and tomorrow have been loaded by now, yesterday hasn't, so only yesterday can fail
  // below.
  await phone.network(false)
  await phone.tap(/^今/)
  await phone.see('今日钓点评估')
  await phone.tap(/^昨/)
  await phone.see('请求失败，且未命中离线潮汐包')
  // The failed day isn't chosen; the mark stays on today.
  expect(await phone.page.locator('[aria-current=date]').textContent()).toMatch(/^今/)
  expect(phone.errors).toEqual([])
})

test('in feet and the largest letters, every figure has room beside its unit and its name', async () => {
  const phone = await world.phone({ width: 320, height: 569 })
  await phone.open()
  const settings = JSON.stringify({ fontSizeScale: 1.5, lengthUnit: 'feet', pressureUnit: 'mmhg' })
  // The browser keeps this store per origin, so a page of the app has to be open first. The start
  // that follows finds the settings.
  await phone.page.evaluate(text => localStorage.setItem('CapacitorStorage.app_config', text), settings)
  await phone.startAnew()
  await phone.find('厦门', '潮汐观测站')
  await phone.see(/^潮高 ?[\d.]+ ft$/)
  await phone.atRest()
  expect(await phone.page.evaluate(wordsInOneAnothersWay)).toEqual([])
  expect(phone.errors).toEqual([])
})

/** Runs in the page: figures and names that lie over each other or leave their card. */
function wordsInOneAnothersWay() {
  // Playwright sends only the source of this function to the page, so it can't use names from the
  // module around it.
  const words = [...document.querySelectorAll('dt, dd > span, span:has(> small)')].map(word => ({
    text: word.textContent,
    box: word.getBoundingClientRect(),
    edge: word.closest('dl')?.getBoundingClientRect().right ?? innerWidth,
  }))
  return words.flatMap(({ text, box, edge }, i) => {
    // Boxes that merely touch don't count: 10 to 50 beside 50 to 90 is fine, 10 to 51 is not.
    // Without k !== i each word would cover itself.
    const covers = ({ box: { left, right, top, bottom } }: (typeof words)[0], k: number) =>
      k !== i && left < box.right && right > box.left && top < box.bottom && bottom > box.top
    // flatMap drops the empty arrays, so only the colliding words remain and show up in a failed
    // test.
    return box.right > edge || words.some(covers) ? text : []
  })
}

test('the moon page scrolls under the finger, and another day comes with a swipe', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.tapTab('工具箱')
  await phone.tap('月相')
  await phone.see('月相说明')
  await phone.pullDown(600, 100)
  const times = phone.page.getByText('天文时刻').first()
  await expect.poll(async () => (await times.boundingBox())!.y).toBeLessThan(600)
  await phone.swipe('left')
  const day = phone.page.locator('[aria-current=date]')
  await day.filter({ hasText: '明' }).waitFor()

  // The month calendar at the end has swipes of its own.
  await phone.pullDown(600, 100)
  await phone.swipe('left')
  await phone.atRest()
  // Still tomorrow: the swipe over the calendar must not turn the page's day as well.
  expect(await day.textContent()).toMatch(/^明/)
  expect(phone.errors).toEqual([])
})
