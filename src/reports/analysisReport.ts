import { readCatchSummaries } from '../catches/catchSummary'
import { listPage } from '../common/loading/listPage'
import {
  listOf,
  moment,
  named,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  wholeNumber,
} from '../common/values'

const textOrEmpty = orElse(text, '')
const unknownSpecies = '未知鱼种'

const readSection = record({ title: textOrEmpty, content: textOrEmpty })

const readBiteWindows = record({
  title: textOrEmpty,
  periods: orElse(listOf(record({ time: textOrEmpty, reason: textOrEmpty })), []),
  comment: textOrEmpty,
})

const readGear = record({
  title: textOrEmpty,
  content: textOrEmpty,
  details: orElse(
    listOf(
      record({ itemType: named('item_type', textOrEmpty), recommendation: textOrEmpty, reason: textOrEmpty }),
    ),
    [],
  ),
})

const advice = {
  outlook: named('fishing_outlook', optional(readSection)),
  biteWindows: named('bite_windows', optional(readBiteWindows)),
  technique: named('technique_suggestion', optional(readSection)),
  bait: named('bait_suggestion', optional(readSection)),
  gear: named('gear_recommendation', optional(readGear)),
  risks: named('risk_reminder', optional(readSection)),
  signature: textOrEmpty,
}
export type FishingAdviceData = RecordOf<typeof advice>

const report = {
  id: textOrEmpty,
  address: textOrEmpty,
  cityName: textOrEmpty,
  /** The day that was asked about. */
  date: optional(moment),
  fishTypes: orElse(text, unknownSpecies),
  advice: named('fishingAdviceData', optional(record(advice))),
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
  id: textOrEmpty,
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
