import type { Params } from '../params'
import { ownPictures } from '../pictures/ownPictures'
import { speciesOfId } from '../world/fish/fish'

/** Characters of each thing that is told. */
const longest = 500
const mostPictures = 9
const aboutSpecies = 5

/** What a user finds wrong with a place or a species, as the staff reads it. */
export function readCorrection(params: Params): { content: string; pictures: string[] } {
  const told = (...names: string[]) => names.flatMap(name => params.text(name)?.slice(0, longest) ?? [])
  const [id = ''] = told('sid')
  const isSpecies = params.whole('type') === aboutSpecies
  const lines = isSpecies
    ? [`鱼种纠错：${speciesOfId(id)?.name ?? id}`]
    : [`地点纠错：${told('title')}（${id}）`, told('options', 'attach', 'attach1', 'attach2').join('，')]
  return {
    content: [...lines, ...told('note')].filter(Boolean).join('\n'),
    pictures: ownPictures(params, 'picList').slice(0, mostPictures),
  }
}
