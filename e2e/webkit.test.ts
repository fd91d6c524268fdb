/*
 * Walks through a long day with the app in WebKit: consent, a marker with a photo, a catch, a
 * recorded track, and all of it again after a restart offline. The club supplies the server and
 * the sign-in codes; the phone reaches that server through a relay of its own, which connect can
 * cut. The steps build on each other, so their order matters.
 */
import { expect, test } from 'vitest'
import { hasWebkit } from '../scripts/webkit'
import { startClub } from './webkit/club'
import { WebkitPhone } from './webkit/WebkitPhone'

// Skipped where hasWebkit finds none.
test.skipIf(!hasWebkit())(
  'a member of a club uses the app in the browser of an iPhone, at last without a network',
  async () => {
    const club = await startClub()
    const phone = new WebkitPhone(club.address)
    try {
      await phone.start()
      // Another page has come before it in this tab.
      await phone.open('/report/')
      await phone.open()
      await phone.tap('同意并继续')
      await phone.until('performance.getEntriesByName("map-complete").length > 0')

      await phone.tap('搜索')
      await phone.until('document.querySelector("[aria-label^=搜索水域]")')
      // So long after a tap, Safari goes past what a page has put into the history.
      await phone.rest(11_000)
      await phone.back()
      await phone.until('!document.querySelector("[aria-label^=搜索水域]")')
      // The search is closed, so this step back has nothing left to close and brings the hint
      // about leaving.
      await phone.back()
      await phone.see('再次右滑退出 App')

      await phone.tap('定位')
      await phone.tap('工具箱')
      await phone.tap('标点')
      await phone.see('中山路')
      await phone.tap('加标记')
      await phone.type('标记名称', '蚝石')
      await phone.tap('添加图片')
      await phone.until('document.querySelector("[aria-label=移除图片]")')
      await phone.tap('保存标记')
      await phone.see('标记已创建')

      await phone.tap('发渔获')
      // Passes the function, not its result: the code exists only after signIn has asked for it,
      // and signIn polls until there is one.
      await phone.signIn('13900000001', club.lastCode)
      await phone.tap('从手机相册选择')
      await phone.tap('下一步')
      await phone.tap('+ 手动添加鱼种信息')
      await phone.tap('黑鲷')
      await phone.type('描述', '礁石边，沙蚕')
      await phone.tap('发布')
      await phone.see('发布成功')

      await phone.tap('工具箱')
      await phone.tap('轨迹记录')
      await phone.tap('开始记录')
      await phone.see('录制中')
      for (let step = 0; step < 12; step++) {
        // Moves the pretended position 5 metres north, 60 in all over some twelve seconds.
        await phone.evaluate('walk(5)')
        await phone.rest(1000)
      }
      await phone.hold('长按结束')
      await phone.see('当前时刻')
      await phone.back()
      const seeCatch = async () => {
        await phone.tap('我的')
        await phone.tap(/^渔获/)
        await phone.see('黑鲷')
      }
      await seeCatch()
      // Read before the restart, because the list lives in the page and begins empty with each
      // load.
      expect(await phone.faults()).toEqual([])

      // Cutting the network before the app is kept would leave the restart with nothing to open.
      await phone.until('performance.getEntriesByName("app-kept").length > 0')
      phone.connect(false)
      await phone.restart()
      await seeCatch()
      await phone.back()
      await phone.tap('地图')
      await phone.tap('文件夹')
      await phone.see('1 条轨迹')
      await phone.tap(/^标记1 条对象/)
      await phone.tap('对象操作')
      await phone.tap('编辑')
      // The marker's photo has to be decoded, not just present, though no server can be reached.
      await phone.until(
        '[...document.querySelectorAll("img")].some(each => each.closest("div:has([aria-label=移除图片])") && each.naturalWidth > 0)',
      )
      expect(await phone.faults()).toEqual([])
    } finally {
      // Runs after a failure too, and ends the browser before the server it talks to.
      await phone.close()
      await club.close()
    }
  },
)
