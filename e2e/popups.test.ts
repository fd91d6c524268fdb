/*
 * Checks two things about what opens over a page: that it can be used by role, name and focus
 * alone, and that a finger reaches it at once. The first test walks from the login to the end of a
 * recorded track with `press`, and asks `focused` where a screen reader would be after a dialog
 * opens or closes. The second uses `firstMet` to look at a button from inside the page, frame by
 * frame.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { hourMs } from '../src/base/chinaTime'
import { testWorld } from './world'

const world = testWorld()

/** What whoever hears the screen finds and presses: by role and name alone, and without a finger. */
async function press(page: Page, role: 'button' | 'checkbox', name: string) {
  // The last match is taken because a page may hold several controls of one name. `exact` keeps
  // longer names that contain this one out.
  const control = page.getByRole(role, { name, exact: true }).last()
  await control.focus()
  // The event goes straight to the element, without a pointer: whether something lies over it
  // plays no part here.
  await control.dispatchEvent('click')
}

const focused = (page: Page) =>
  page.evaluate(() => {
    // A label wins over the text, so a dialog answers with its title and a plain button with what
    // is written on it.
    const { activeElement } = document
    return activeElement?.ariaLabel ?? activeElement?.textContent
  })

/** For the next hours, wherever somebody asks. */
const letThunder = (page: Page) =>
  page.route('**/map/weather*', async route => {
    const response = await route.fetch()
    const answer = await response.json()
    // The start of the current hour, in seconds: at 10:40 the thunder lasts from 10:00 until
    // 13:00.
    const hour = Math.floor(Date.now() / hourMs) * 3600
    const thunder = { from: hour, until: hour + 3 * 3600 }
    // The rest of the server's real answer stays as it came.
    answer.data.dangers = [{ ...thunder, dangers: [{ ...thunder, danger: 'thunder' }] }]
    await route.fulfill({ response, json: answer })
  })

test('whoever hears the screen signs in, hears of the thunder, records a track and ends it', async () => {
  const phone = await world.phone()
  const { page } = phone
  // Has to stand before the app opens, or its first question about the weather could get the real
  // answer.
  await letThunder(page)
  await phone.startAnew()
  await press(page, 'button', '我的')
  await press(page, 'button', '立即登录')
  await page.getByRole('textbox', { name: '请输入手机号' }).fill('13900000001')
  await press(page, 'button', '获取验证码')
  const puzzle = page.getByRole('dialog', { name: '安全验证' })
  await expect.poll(() => focused(page)).toBe('安全验证')
  const slider = puzzle.getByRole('slider', { name: '滑块' })
  // Moves on in steps of four and reads the slider's spoken value before each, so it stops at the
  // first place that fits.
  for (let place = 0; (await slider.getAttribute('aria-valuetext')) !== '对上了'; place += 4)
    await slider.fill(String(place))
  await puzzle.getByRole('button', { name: '确定' }).dispatchEvent('click')
  await expect.poll(() => puzzle.count()).toBe(0)
  const message = await page
    .getByText(/验证码.*\d{4}/)
    .last()
    .textContent()
  await press(page, 'checkbox', '同意用户协议和隐私政策')
  await page.getByRole('textbox', { name: '验证码' }).fill(message!.match(/\d{4}/)![0])
  await press(page, 'button', '工具箱')
  await press(page, 'button', '轨迹记录')
  await press(page, 'button', '开始记录')
  await phone.see('录制中')
  await page.getByRole('alert').getByText('现在有雷阵雨').waitFor()
  await phone.run(8)
  await press(page, 'button', '长按结束')
  const question = page.getByRole('dialog', { name: '结束记录？' })
  await expect.poll(() => focused(page)).toBe('结束记录？')
  // Nothing else is there meanwhile.
  expect(await page.getByRole('button').allTextContents()).toEqual(['取消', '结束'])
  // Nobody answers before he has heard it.
  await phone.boxAtRest(question)
  await question.getByRole('button', { name: '取消' }).dispatchEvent('click')
  // Whoever cancels is back on the button that asked the question.
  await expect.poll(() => focused(page)).toBe('长按结束')
  await expect.poll(() => question.count()).toBe(0)
  await press(page, 'button', '长按结束')
  await question.getByRole('button', { name: '结束' }).dispatchEvent('click')
  await phone.see('当前时刻')
  await expect.poll(() => focused(page)).toMatch(/^轨迹 /)
})

/** What a finger meets in the middle of a button, in the first moment in which that can be seen there. */
const firstMet = (page: Page, name: string) =>
  page.evaluate(async name => {
    // Runs inside the page, once per frame: a question sent from the test for each look would come
    // too late for the first moment.
    for (;;) {
      await new Promise(requestAnimationFrame)
      const button = [...document.querySelectorAll('button')].findLast(each => each.textContent === name)
      // A button that isn't there yet counts as a box of height 0, and the loop goes on.
      const { x, y, width, height } = button?.getBoundingClientRect() ?? new DOMRect()
      // The whole button must be above the lower edge: on a screen 667 high, one of height 50
      // counts once its top is above 617.
      if (height > 0 && y + height < innerHeight)
        return document.elementFromPoint(x + width / 2, y + height / 2)?.textContent
    }
  }, name)

test('a sheet and a question take a tap as soon as they can be seen', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13800000001')
  const logOut = phone.page.getByRole('button', { name: '退出登录' })
  await logOut.click()
  // Another text would mean that something still lies over the button and would take the tap.
  expect(await firstMet(phone.page, '取消')).toBe('取消')
  await phone.tap('取消')
  await phone.tap('设置')
  await phone.tap(/^个人信息/)
  await phone.page.getByRole('button', { name: '头像' }).click()
  expect(await firstMet(phone.page, '从相册选择')).toBe('从相册选择')
})
