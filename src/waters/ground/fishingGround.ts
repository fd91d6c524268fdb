import {
  named,
  optional,
  orElse,
  type RecordOf,
  record,
  tagTexts,
  text,
  wholeNumber,
  yesNo,
} from '../../base/readers'
import { readCatchSummaries } from '../../caught/catchSummary'
import { pictureUrls } from '../../common/imageUrl'
import { commonDetail } from '../commonDetail'

const fishingGround = {
  ...commonDetail,
  id: optional(text),
  photos: named('picList', orElse(pictureUrls, [])),
  commentNum: orElse(wholeNumber, 0),
  tags: named('tagList', orElse(tagTexts, [])),
  /** Days on which an angler made a catch there. */
  checkInNum: orElse(wholeNumber, 0),
  /** Missing from other servers. */
  catches: named('catchRecordList', orElse(readCatchSummaries, [])),
  /** May be formatted. */
  rule: optional(text),
  /** Whether its owner runs it together with the platform. */
  claimed: named('claimStatus', orElse(yesNo, false)),
  openTime: optional(text),
  costPrice: optional(text),
  waterDepth: optional(text),
  phone: named('contactPhone', optional(text)),
}

/** A pond or bay where people pay to fish, however little the answer tells of it. */
export type FishingGround = RecordOf<typeof fishingGround>
export const readFishingGround = record(fishingGround)
