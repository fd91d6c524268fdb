/*
 * Checks that the back key and quick taps do one thing at a time: they close one page, open one
 * question, and leave the app only after a warning. The tests drive the browser's real history, so
 * the waiting times between presses matter. A helper presses twice to leave and repeats this until
 * the page has got there.
 */
import { expect, test } from 'vitest'
import { type Phone, succeeds } from './phone'
import { testWorld } from './world'

const world = testWorld()
const lastPage = '再次右滑退出 App'

/** Presses twice. On a busy machine the second press may come so late that it is a first one again. */
async function leave(phone: Phone) {
  // The app counts as left once the current history entry carries no state. If that does not
  // happen within five seconds, the loop presses twice again.
  const left = () => phone.page.waitForFunction(() => !history.state, undefined, { timeout: 5000 })
  do {
    // Until no earlier press counts any more.
    await phone.page.waitForTimeout(2100)
    await phone.page.goBack()
    // Sooner it would be the same gesture, told twice.
    await phone.page.waitForTimeout(300)
    await phone.page.goBack()
  } while (!(await succeeds(left())))
}

test('the first page of all says that one more press leaves', async () => {
  const phone = await world.phone()
  await phone.open()
  await phone.see('同意并继续')
  // Starts to look before it presses, because the message may be gone again soon.
  await Promise.all([phone.see(lastPage), phone.back()])
  await phone.agree()
})

test('in a tab that a link has opened the key lives on after two presses', async () => {
  const opener = await world.phone()
  await opener.startAnew()
  const phone = await opener.openInNewTab()
  await phone.see('地图')
  // The second round proves that the key still works after the app was left once.
  for (let round = 0; round < 2; round++) {
    await Promise.all([phone.see(lastPage), phone.back()])
    await leave(phone)
    await phone.tapTab('工具箱')
    await phone.back()
    await phone.page.locator('[aria-current=page]', { hasText: '地图' }).waitFor()
    // Otherwise the next round could take this old message for a new one.
    await phone.gone(lastPage)
  }
  expect(phone.errors).toEqual([])
})

test('two quick taps on "返回" close one page', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13900000008')
  await phone.tap('设置')
  await phone.tap(/^关于我们/)
  await phone.see('关于我们')
  await phone.tapQuickly('返回', 2)
  // This label is on the settings page. Had both taps counted, that page would be closed too.
  await phone.see('字体大小')
})

test('a second tap on "继续" does not remove the account', async () => {
  const phone = await world.phone()
  await phone.startSignedIn('13900000009')
  await phone.tap('账号注销')
  await phone.tap('注销账号')
  await phone.tapQuickly('继续', 3)
  // Three taps must end at the second question, and cancelling it must lead back to the notice
  // with the account still there.
  await phone.see('二次确认')
  await phone.tap('取消')
  await phone.see('注销须知')
})
