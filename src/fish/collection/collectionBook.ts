import {
  eachOnce,
  listOf,
  named,
  optional,
  orElse,
  type Reader,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  wholeNumber,
} from '../../base/readers'
import { collectionLevel, levelBorders } from '../../shared/collectionLevel'

const count = orElse(wholeNumber, 0)
const isOne: Reader<boolean> = value => value === true || value === 1

const collectedSpecies = {
  /** How often the user has caught it. */
  num: count,
  unlock: isOne,
  /** Where others have caught it lately. */
  recentAddress: optional(text),
  fish: record({
    id: text,
    fishName: textOrEmpty,
    fishImage: textOrEmpty,
  }),
}
/** A species in the book, caught or still missing. */
export type CollectedSpecies = RecordOf<typeof collectedSpecies>

const species = orElse(
  eachOnce(listOf(record(collectedSpecies)), ({ fish }) => fish.id),
  [],
)

const collectionBook = {
  commonCollected: named('existFishNum', count),
  commonTotal: named('generalFishNum', count),
  rareCollected: named('rareFishNum', count),
  common: named('generalList', species),
  rare: named('rarelList', species),
}
export type CollectionBook = RecordOf<typeof collectionBook>
export const readCollectionBook = record(collectionBook)

export const levelTitles = ['临渊羡鱼', '风生水起', '静观风语', '顺应天时', '万物有谱', '地利人和']

interface CollectionLevel {
  /** 0 to 5. */
  level: number
  /** How many more species the next level needs; missing at the highest. */
  needed?: number
}

export function levelOf({ commonCollected, rareCollected, common, rare }: CollectionBook): CollectionLevel {
  const collected = commonCollected + rareCollected
  const total = common.length + rare.length
  const level = collectionLevel(collected, total)
  if (level === 0) return { level, needed: Math.min(total, 1) }
  const next = levelBorders[level - 1]
  return { level, needed: next && Math.ceil((total * next) / 100) - collected }
}
