import {
  listOf,
  map,
  moment,
  named,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  wholeNumber,
} from '../base/readers'
import { readCatchSummaries } from '../caught/catchSummary'
import { listPage } from '../common/loading/listPage'

const unknownSpecies = '未知鱼种'

const readSection = record({ title: textOrEmpty, content: text })

const readBiteWindows = map(
  record({
    title: textOrEmpty,
    periods: orElse(listOf(record({ time: text, reason: textOrEmpty })), []),
    comment: textOrEmpty,
  }),
  windows => (windows.periods.length > 0 || windows.comment ? windows : undefined),
)

const readGearItem = record({
  itemType: named('item_type', textOrEmpty),
  recommendation: text,
  reason: textOrEmpty,
})
const readGear = map(
  record({ title: textOrEmpty, content: textOrEmpty, details: orElse(listOf(readGearItem), []) }),
  gear => (gear.details.length > 0 || gear.content ? gear : undefined),
)

/** Empty parts are left out. */
const advice = {
  outlook: named('fishing_outlook', optional(readSection)),
  biteWindows: named('bite_windows', optional(readBiteWindows)),
  technique: named('technique_suggestion', optional(readSection)),
  bait: named('bait_suggestion', optional(readSection)),
  gear: named('gear_recommendation', optional(readGear)),
  risks: named('risk_reminder', optional(readSection)),
  signature: optional(text),
}
export type FishingAdviceData = RecordOf<typeof advice>
const readAdvice = map(record(advice), parts => (Object.keys(parts).length > 0 ? parts : undefined))

const report = {
  id: textOrEmpty,
  address: textOrEmpty,
  cityName: textOrEmpty,
  /** The day that was asked about. */
  date: optional(moment),
  fishTypes: orElse(text, unknownSpecies),
  advice: named('fishingAdviceData', optional(readAdvice)),
  relatedCatches: named('catchRecordList', orElse(readCatchSummaries, [])),
  urlPrefix: textOrEmpty,
  usersId: textOrEmpty,
  /** The day's overall score. */
  dayIndex: optional(wholeNumber),
}
/** What the server made of one day's fishing conditions at one place. */
export type AnalysisReport = RecordOf<typeof report>
export const readAnalysisReport = record(report)

const analysisRecord = {
  id: text,
  address: textOrEmpty,
  createTime: optional(moment),
  date: optional(moment),
  fishNum: orElse(wholeNumber, 0),
  fishingDes: textOrEmpty,
  /** 1: the user went fishing; 0: did not; anything else: never said. */
  fishingStatus: optional(wholeNumber),
}
/** A report's line in the list of all reports. */
export type AnalysisRecord = RecordOf<typeof analysisRecord>

export const readAnalysisPage = listPage(record(analysisRecord))

/** Where the code on the shared picture leads; nothing when the server names no address. */
export function sharedAddress({ urlPrefix, usersId }: AnalysisReport): string | undefined {
  if (!URL.canParse(urlPrefix)) return undefined
  const address = new URL(urlPrefix)
  address.searchParams.set('v', usersId)
  return address.href
}
