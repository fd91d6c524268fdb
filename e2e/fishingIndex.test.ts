/*
 * Goes through the fishing report of a signed-in angler: first the sheet that chooses method and
 * species, then an older report that is saved as a picture. What the page should show is taken
 * from the server's own answer.
 */
import { expect, test } from 'vitest'
import { testWorld } from './world'

const world = testWorld()

test('an angler looks up another species, then shares an old report as a picture', async () => {
  const phone = await world.phone()
  await phone.startAnew()
  await phone.tapTab('鱼情')
  await phone.signIn('13800000001')
  await phone.see('实战策略')
  await phone.tap(/^鲫鱼$/)
  await phone.see(/石狗公|鲤鱼/)
  await phone.pullDown(300, 350)
  await phone.see('选择钓法 & 鱼种')
  await phone.pullDown(300, 600)
  await phone.gone('选择钓法 & 鱼种')
  await phone.tap(/^鲫鱼$/)
  await phone.tap('海钓')
  // The wait begins before the tap, or a quick answer could be missed. Requests without a body
  // count as empty text and don't match.
  const answer = phone.page.waitForResponse(each => /fishingType=h/.test(each.request().postData() ?? ''))
  await phone.tap(/石狗公/)
  // In a thunderstorm the advice names neither place nor bait.
  const { data } = await (await answer).json()
  await phone.see(data.aiAdvice.fishingAdvice)
  await phone.see('石狗公百科')

  await phone.tap('历史分析记录')
  await phone.tap(/分析位置:坂头水库/)
  await phone.see('最佳窗口期')
  await phone.tap('分享报告')
  const saved = phone.page.waitForEvent('download')
  await phone.tap('保存到相册')
  expect((await saved).suggestedFilename()).toMatch(/^analysis_report_\d{13}\.png$/)
  await phone.see('图片已保存到相册')
  expect(phone.errors).toEqual([])
})
