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

/** The share of all species, in percent, at which each level from the second on begins. */
const borders = [15, 40, 70, 90]

interface CollectionLevel {
  /** 0 to 5. */
  level: number
  /** How many more species the next level needs; missing at the highest. */
  needed?: number
}

export function levelOf({ commonCollected, rareCollected, common, rare }: CollectionBook): CollectionLevel {
  const collected = commonCollected + rareCollected
  const total = common.length + rare.length
  if (collected === 0 || total === 0) return { level: 0, needed: Math.min(total, 1) }
  const level = 1 + borders.filter(border => collected * 100 >= border * total).length
  const next = borders[level - 1]
  return { level, needed: next && Math.ceil((total * next) / 100) - collected }
}
