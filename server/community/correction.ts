import type { Params } from '../params'
import { ownPictures } from '../pictures/ownPictures'
import { speciesOfId } from '../world/fish/fish'

/** Characters of each thing that is told. */
const longest = 500
const mostPictures = 9
const aboutSpecies = 5

interface Correction {
  /** As the staff reads it. */
  content: string
  pictures: string[]
}

/** What a user finds wrong with a place or a species. */
export function readCorrection(params: Params): Correction {
  const told = (name: string) => params.text(name)?.slice(0, longest) ?? ''
  const id = told('sid')
  const isSpecies = params.whole('type') === aboutSpecies
  const names = ['options', 'attach', 'attach1', 'attach2']
  const lines = isSpecies
    ? [`鱼种纠错：${speciesOfId(id)?.name ?? id}`]
    : [`地点纠错：${told('title')}（${id}）`, names.map(told).filter(Boolean).join('，')]
  return {
    content: [...lines, told('note')].filter(Boolean).join('\n'),
    pictures: ownPictures(params, 'picList').slice(0, mostPictures),
  }
}
