/*
 * Drives phones through the app against an imitation of the maker's server and checks both what
 * the screen shows and what the server has stored. Each test gets a fresh server from makerWorld,
 * so counts and marks start from nothing. The tests end by comparing the phones' errors and the
 * server's complaints with empty lists, which makes a failure print the messages themselves. The
 * texts and numbers awaited come largely from samples.ts and change with it.
 */
import { createCanvas } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import { aTrack } from '../../src/tracks/sampleTracks'
import { keepRows } from '../keptRows'
import type { Phone } from '../phone'
import { makerWorld } from './makerWorld'

const world = makerWorld()

const photo = {
  name: 'carp.jpg',
  mimeType: 'image/jpeg',
  buffer: createCanvas(900, 600).toBuffer('image/jpeg'),
}

/**
 * Pictures that failed to load have a naturalWidth of 0 and are left out, so a name in this list
 * proves that the picture was really decoded.
 */
const drawnPictures = ({ page }: Phone) =>
  page.evaluate(() =>
    [...document.images]
      .filter(({ naturalWidth }) => naturalWidth > 0)
      .map(({ src }) => /[^/]+\.jpg/.exec(src)?.[0]),
  )

test('what is said of a water or ground stands where others read it, and both stay followed', async () => {
  const phone = await world.phone()
  await phone.open()
  for (const [place, theirs, mine] of [
    ['杏林湾', '水面开阔，路亚很爽', '下午翘嘴追饵很凶，带够铅头'],
    ['集美钓场', '老板每周都放鱼', '塘主人很好，傍晚口最好了'],
  ] as const) {
    await phone.find(place)
    await phone.tap('收藏')
    await phone.see('已收藏')
    // The ground's reviews lie behind a tab, while the water's are in sight at once.
    if (place === '集美钓场') await phone.tap('钓友评价')
    await phone.see(theirs)
    await phone.tap('评价')
    await phone.tap('5星')
    await phone.type('评价内容', mine)
    await phone.tap('提交评价')
    await phone.see('评价成功')
    await phone.see(mine)
    // Posting a review must not reset the followed state, so the button is looked for once more.
    await phone.page.getByRole('button', { name: '已收藏' }).waitFor()
    await phone.back()
    await phone.back()
  }
  expect([phone.errors, world.complaints()]).toEqual([[], []])
})

test('who is followed no more, and what is useful no more, stays so', async () => {
  const phone = await world.phone()
  await phone.open()
  await phone.find('杏林湾')
  await phone.tap('关注')
  await phone.tap('已关注')
  // Without exact, the name would also match "已关注", which contains it, and the wait could end
  // before the follow is undone.
  await phone.page.getByRole('button', { name: '关注', exact: true }).waitFor()
  // The count starts at the sample review's praiseNum of 2; the first tap makes it 3 and the
  // second takes it back.
  await phone.tap('有用(2)')
  await phone.tap('有用(3)')
  await phone.see('已取消')
  await phone.see('有用(2)')
  expect([world.answers().marks, phone.errors, world.complaints()]).toEqual([[], [], []])
})

test('a station tells of a whole year', async () => {
  const phone = await world.phone()
  await phone.open()
  await phone.find('杏林湾水质站')
  await phone.tap(/^水温/)
  // A year has 365 × 6 = 2190 measurements, so the newest has index 2189 and shows 10 + 21.89
  // degrees.
  await phone.tap('近1年')
  // Every four hours a hundredth of a degree more: this is the latest.
  await phone.see('31.89')
  expect([phone.errors, world.complaints()]).toEqual([[], []])
})

/** Too many points for one request. */
function keepLongTrack({ page }: Phone) {
  const { session, points } = aTrack({ title: '环岛一夜', interval: 200 })
  // The session and its points are separate rows joined by session.id; both are needed for a
  // complete track.
  return keepRows(page, [
    [['', 'mapTrackSessionsV1', session.id], { place: 1, record: session }],
    [['', 'mapTrackPointsV1', session.id, 0], points],
  ])
}

test('a marker with its photo and a long track come to the other phone', async () => {
  const [first, second] = [await world.phone(), await world.phone()]
  await first.open()
  await keepLongTrack(first)
  // Opened again so that the app starts with the rows just written beneath it.
  await first.open()
  await first.mapDrawn()
  await first.markPlace({ right: -60, down: -80 }, '退潮礁', photo)
  await first.tap('文件夹')
  await first.tap('同步云端')
  await first.see('同步成功')

  // The second phone pulls after the first has reported success; any earlier, the records might
  // not be on the server yet.
  await second.open()
  await second.tap('文件夹')
  await second.tap('拉取云端')
  await second.see('下拉成功')
  await second.tap('环岛一夜')
  await second.see('范围 2026-05-01 06:10 - 2026-05-01 06:34')
  await second.back()
  await second.tap(/^标记1 条对象/)
  await second.tap(/^退潮礁/)
  await second.tapMap({ right: 0, down: -15 }, '编辑')
  // The photo was chosen as carp.jpg, so picture.jpg shows that it is drawn from an address with
  // another name. Polling gives it time to load.
  await expect.poll(() => drawnPictures(second)).toContain('picture.jpg')
  expect([...first.errors, ...second.errors, ...world.complaints()]).toEqual([])
})

test('times and pictures show as this server gives them', async () => {
  const phone = await world.phone()
  await phone.open('/quan/post-detail?detailId=501')
  await phone.see('3小时前')
  await phone.see('半小时前')
  // These are the avatars of the catch's angler and of the commenter, and the picture of the catch
  // itself.
  await expect
    .poll(() => drawnPictures(phone))
    .toEqual(expect.arrayContaining(['aming.jpg', 'laochen.jpg', '501.jpg']))
  await phone.open('/my-catch')
  // The sample's createTime of 1767225600 seconds is midnight UTC, hence eight in the morning at
  // +08:00.
  await phone.see('2026-01-01 08:00')
  await phone.open('/fish-bk')
  await phone.tap(/^鲫鱼/)
  await phone.see('Carassius auratus')
  await phone.open()
  await phone.loaded('/storage/tiles/')
  await phone.tapTab('天气')
  // The sample weather carries 32 as temperature and 38 as the apparent one, so 39.3 is neither of
  // the values sent.
  await phone.see('39.3°C')
  expect([phone.errors, world.complaints()]).toEqual([[], []])
})

test('a catch and a quick record arrive once, though their answers were lost', async () => {
  const phone = await world.phone({ camera: true })
  await phone.open()
  await phone.tap('发渔获')
  await phone.tap('拍照')
  // The first tap leads to the camera; of the buttons with this name, the last one is then pressed
  // to take the picture.
  await phone.tap(phone.page.getByRole('button', { name: '拍照' }).last())
  await phone.tap('下一步')
  await phone.see('鲫鱼')
  await phone.type('描述', '蚯蚓，浮漂调四钓二')
  // Must be set before the tap that sends the catch, or the answer would get through and nothing
  // would be sent again.
  world.loseAnswer('/v1/catch/save')
  await phone.tap('发布')
  await phone.see('发布成功')
  expect(world.answers().catches).toHaveLength(1)

  world.loseAnswer('/v1/catch/saveChat')
  await phone.tap('发渔获')
  await phone.chooseFiles('批量选择', photo)
  await phone.tap('请选择位置')
  await phone.see('位置与隐私')
  await phone.tap('确认')
  await phone.tap('入护')
  await phone.see('入护成功')
  // One catch from before and one quick record: a repeated request that was stored twice would
  // make it three.
  expect(world.answers().catches).toHaveLength(2)
  expect([phone.errors, world.complaints()]).toEqual([[], []])
})

test('a folder is stored by a server that only says that all went well', async () => {
  const phone = await world.phone()
  await phone.open()
  await phone.tap('文件夹')
  await phone.tap('新建文件夹')
  await phone.type('输入文件夹名称', '秋天的点')
  await phone.tap('创建')
  await phone.see('文件夹已创建')
  // SharedRecords gives its short answer to the first push. An earlier push in this test would
  // turn this answer into the full one.
  await phone.tap('同步云端')
  await phone.see('同步成功')
  expect(JSON.stringify(world.answers().shared.changes)).toContain('秋天的点')
  expect([phone.errors, world.complaints()]).toEqual([[], []])
})
