import {
  eachOnce,
  listOrNone,
  named,
  number,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  wholeRecord,
  yesNo,
} from '../base/readers'
import { splitToTextList } from './textList'

const caughtFish = {
  fishId: named(['fishId', 'id'], text),
  fishName: textOrEmpty,
  fishImage: textOrEmpty,
  /** Centimetres and kilograms, as are the next two: how large the species grows. */
  fishLength: optional(number),
  fishWeight: optional(number),
  maximumLength: optional(number),
  maximumWeight: optional(number),
  /** "是" or "否". */
  protectedAnimal: optional(text),
}
/** The species of a catch, or of a photo. */
export type CaughtFish = RecordOf<typeof caughtFish>
export const readCaughtFish = record(caughtFish)

const fishDictEntry = {
  ...caughtFish,
  /** Leads to its page. */
  id: named(['id', 'fishId'], text),
  /** Order and family. */
  classifyMu: textOrEmpty,
  classifyKe: textOrEmpty,
  localCommonNames: splitToTextList,
  /** Not of the one that stands for all others. */
  hasPage: orElse(yesNo, true),
}
/** A species in the encyclopedia's lists. */
export type FishDictEntry = RecordOf<typeof fishDictEntry>
export const readFishDictEntries = eachOnce(
  listOrNone(record(fishDictEntry), wholeRecord),
  ({ fishId }) => fishId,
)

const entriesOrNone = orElse(readFishDictEntries, [])
const fishDictionary = {
  hot: named('hotList', entriesOrNone),
  all: named('allList', entriesOrNone),
}
export type FishDictionary = RecordOf<typeof fishDictionary>
export const readFishDictionary = record(fishDictionary)
