/*
 * Opens a station on the map and its water temperature, first with a network and then without,
 * when the data seen before must still be there.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('a station on the map tells how clean the water is and was, also without a network', async () => {
  const phone = await world.phone({ position: { latitude: 24.5842, longitude: 118.0645 } })
  await phone.startSignedIn('13800000004')
  await phone.tapTab('地图')
  const openStation = () => phone.tapMap({ right: 0, down: 0 }, '基本指标')
  await openStation()
  await phone.tap(/^水温/)
  await phone.see('对垂钓的影响')
  // Finds the button only while it is pressed, so waiting for it proves the choice.
  const chosen = (period: string) => phone.page.getByRole('button', { name: period, pressed: true })
  await phone.tap('近1年')
  await chosen('近1年').waitFor()

  await phone.network(false)
  await phone.tap('近30天')
  await phone.see('网络异常，请稍后重试')
  // A period that can't be loaded leaves the former one chosen.
  await chosen('近1年').waitFor()
  expect(await chosen('近30天').count()).toBe(0)
  await phone.back()
  await phone.back()
  await openStation()
  await phone.see(/显示的是 .* 的数据/)
  await phone.tap(/^水温/)
  await phone.see('对垂钓的影响')
  expect(phone.errors).toEqual([])
})
