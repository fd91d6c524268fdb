import { expect, test } from 'vitest'
import { isPuffer } from '../../src/shared/fishWarnings'
import { articleOn } from '../world/fish/encyclopedia'
import { fishSpecies } from '../world/fish/fish'

test('a pufferfish is known by each of its names, and no edible fish is taken for one', () => {
  const names =
    '河鲀 河豚 河豚鱼 河魨 鲀 鲀鱼 鸡泡 雞泡魚 鸡抱鱼 乖鱼 规鱼 龟鱼 腊头 腊头鱼 蜡头 气鼓子 气鼓鱼 气泡鱼 泡泡鱼 吹肚鱼 挺巴鱼 艇巴 廷巴鱼 红鳍东方鲀 月腹刺鲀 兔头鲀'
  for (const name of names.split(' ')) expect(isPuffer(name), name).toBe(true)
  const edible = fishSpecies.flatMap(({ id, name }) => [name, ...articleOn(id).localNames])
  expect(edible.filter(isPuffer)).toEqual([])
})
