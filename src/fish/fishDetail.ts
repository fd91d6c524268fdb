import {
  anyRecord,
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  yesNo,
} from '../base/readers'
import { splitToTextList } from './textList'

/** Names with a text for each, in the order of the answer. */
const textsByName = orElse(
  map(anyRecord, fields =>
    Object.entries(fields).flatMap(([name, value]): [string, string][] => {
      const found = text(value)
      return found ? [[name, found]] : []
    }),
  ),
  [],
)

/** Sentences: only the ASCII comma stands between two of them. */
const advice = orElse(
  map(text, all => all.split(',').flatMap(piece => text(piece) ?? [])),
  [],
)

/** When and where a species is fished best. */
const bestFishingPeriod = {
  season: named('季节', optional(text)),
  time: named('时间', optional(text)),
  venues: named('适宜钓场', splitToTextList),
  /** What to do in each kind of weather. */
  weather: named('天气', textsByName),
}

const method = {
  keyPoints: named('钓法要点', optional(text)),
  gear: named(['钓具搭配', '钓具', '线组'], textsByName),
}
const fishingMethodTip = { methodName: optional(text), method: optional(record(method)) }
export type FishingMethodTip = RecordOf<typeof fishingMethodTip>

const fishingRelated = {
  baitSelection: splitToTextList,
  fishingTips: advice,
  suitableFishingSpots: advice,
  jerkingTechniques: optional(text),
  releaseSuggestions: optional(text),
  bestFishingPeriod: optional(record(bestFishingPeriod)),
  methods: named('fishingMethodList', orElse(listOf(record(fishingMethodTip)), [])),
}
/** How, when and with what a species is caught. */
export type FishingRelated = RecordOf<typeof fishingRelated>

const fishDetail = {
  fishId: named(['fishId', 'id'], optional(text)),
  fishName: textOrEmpty,
  fishImage: textOrEmpty,
  scientificName: optional(text),
  localCommonNames: splitToTextList,
  /** Class, order and family. */
  classifyGang: optional(text),
  classifyMu: optional(text),
  classifyKe: optional(text),
  morphologicalDescription: optional(text),
  morphologicalTags: splitToTextList,
  dataSources: optional(text),
  /** "是" or "否". */
  protectedAnimal: optional(text),
  salinity: optional(text),
  activeWaterLayer: optional(text),
  /** Centimetres, and kilograms. */
  maximumLength: optional(number),
  maximumWeight: optional(number),
  /** °C */
  optimalTemperature: optional(map(text, range => range.replace(/\s*(℃|°C)$/, ''))),
  habitat: optional(text),
  geographicalDistribution: optional(text),
  diet: optional(text),
  reproductiveHabits: optional(text),
  growthRate: optional(text),
  lifespan: optional(text),
  similarSpecies: optional(text),
  nightActive: optional(yesNo),
  /** How many catches of others can be seen. */
  fishCatchNum: optional(number),
  fishingRelated: optional(record(fishingRelated)),
}
/** All that is known of a species; what is not known is missing. */
export type FishDetail = RecordOf<typeof fishDetail>
export const readFishDetail = record(fishDetail)

/** "辐鳍鱼纲", "鲤形目", "鲤科" */
export const classificationOf = ({ classifyGang, classifyMu, classifyKe }: FishDetail): string[] =>
  [classifyGang, classifyMu, classifyKe].filter(name => name !== undefined)

/** Such a species is to be let go. */
export const isProtected = ({ protectedAnimal }: Pick<FishDetail, 'protectedAnimal'>): boolean =>
  protectedAnimal !== undefined && protectedAnimal !== '否'

/** Always with a decimal, "35.0". */
export const measureText = (value: number) =>
  Number.isInteger(value) ? value.toFixed(1) : String(Number(value.toFixed(2)))
