/*
 * Takes pictures of the map for someone to look at: at first sight, after a press, at four steps
 * of zooming out and after a visit to a reservoir. FOLDER and APP choose the target folder and the
 * build. Page errors are only printed; the test fails when a step can't be done.
 */
import { test } from 'vitest'
import { builtApp, testWorld } from './world'

const folder = process.env.FOLDER ?? 'mapafter'
const world = testWorld(process.env.APP ?? builtApp)
test('map', async () => {
  const phone = await world.phone({ width: 375, height: 667 })
  const take = async (what: string) => {
    await phone.atRest()
    await phone.picture(`${folder}/${what}`)
  }
  await phone.startSignedIn('13800000001')
  await phone.tapTab('地图')
  await phone.mapDrawn()
  await phone.page.waitForTimeout(1500)
  await take('1home')
  await phone.pressMap({ right: 30, down: -60 })
  await phone.page.waitForTimeout(800)
  await take('2sheet')
  await phone.back()
  await phone.page.waitForTimeout(600)
  for (const n of [3, 4, 5, 6]) {
    await phone.tap('缩小')
    await phone.page.waitForTimeout(1200)
    await take(`${n}out`)
  }
  await phone.find('湖边水库')
  await phone.page.waitForTimeout(1000)
  await phone.back()
  await phone.page.waitForTimeout(1500)
  await take('7drinking')
  if (phone.errors.length) console.log(phone.errors)
}, 300000)
