/*
 * Checks the warnings that a name alone calls forth against the names by which fish are found, so
 * that the two lists don't contradict each other. Dangerous and protected names must warn,
 * protected species with a page leave that to the page, and edible ones stay without a warning.
 */
import { expect, test } from 'vitest'
import { fishCalled } from '../../src/shared/fishNames'
import { warningOfName } from '../../src/shared/fishWarnings'
import { localNamesOf } from '../world/fish/encyclopedia'
import { catchableSpecies, fishSpecies } from '../world/fish/fish'
import { otherFish } from '../world/fish/otherFish'

const namesOf = ({ id, name }: { id: string; name: string }) => [name, ...localNamesOf(id)]

test.each([
  [
    '不要吃，也不要送人',
    '河鲀 河豚 河豚鱼 河魨 鲀 鲀鱼 鸡泡 雞泡魚 鸡抱鱼 乖鱼 规鱼 龟鱼 腊头 腊头鱼 蜡头 气鼓子 气鼓鱼 气泡鱼 泡泡鱼 吹肚鱼 挺巴鱼 艇巴 廷巴鱼 红鳍东方鲀 月腹刺鲀 六斑刺鲀 兔头鲀 乖仔鱼 乌狼 吹泡鱼',
  ],
  ['请立即放流', '鲟鱼 文昌鱼 海马 鲥鱼 哲罗 细鳞鲑 岩原鲤 娃娃鱼 鲎 花羔红点鲑'],
  ['不要吃', '小黄螺 织纹螺 蛇鲭 裸胸鳝 铜铸熟若蟹'],
  ['不要用手碰', '鳗鲇 赤魟 黄貂鱼 鬼鲉 石头鱼 蓑鲉 狮子鱼 塘虱 蒲鱼 坑鲶'],
])('whoever looks for a fish reads first: %s', (warning, names) => {
  const found = names.split(' ').filter(name => fishCalled(name, [otherFish], namesOf).length > 0)
  for (const name of names.split(' ')) expect(warningOfName(name), name).toContain(warning)
  // Only what may be taken home goes out as some other fish.
  if (!warning.includes('手')) expect(found).toEqual([])
})

test('a protected fish with a page is found there alone, and only its page warns', () => {
  for (const name of '中华鲟 胭脂鱼 鲈鳗 鳝王 松江鲈鱼 苏眉鱼 黄唇鱼'.split(' ')) {
    const found = fishCalled(name, [...fishSpecies, otherFish], namesOf)
    expect([found.length, found[0]?.protection !== undefined, warningOfName(name)], name).toEqual([
      1,
      true,
      undefined,
    ])
  }
})

test('no edible fish is taken for a dangerous or protected one', () => {
  const edible = catchableSpecies.flatMap(namesOf)
  // Plain 鲟鱼 warns, as the first test shows, but the farmed one must not.
  expect([...edible, '养殖鲟鱼'].filter(warningOfName)).toEqual([])
})
