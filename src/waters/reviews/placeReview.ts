/*
 * Turns the server's loose answers about reviews into `PlaceReview` and `ReviewSummary`. Each
 * field lists the names it may come under, and all but the id are optional or have a fallback, so
 * an odd value costs only itself. Tags and photos can stand in several fields, so they are
 * gathered from the raw answer after the plain fields are read.
 */
import { clamp } from '../../base/numbers'
import {
  anyRecord,
  type LooseRecord,
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  type Reader,
  type RecordOf,
  record,
  recordOrNone,
  tagTexts,
  text,
  wholeNumber,
  yesNo,
} from '../../base/readers'
import { catchTime } from '../../caught/catchTime'
import { collectImageUrls, picture } from '../../common/imageUrl'
import { listPage } from '../../common/loading/listPage'

/** Whole stars; nobody gives none. */
const wholeStars = map(number, value => clamp(Math.floor(value), 0, 5) || undefined)

const fields = {
  id: text,
  nickName: named(['nickName', 'userName', 'name'], optional(text)),
  avatarUrl: named(['avatarUrl', 'userAvatar', 'avatar'], optional(picture)),
  isStaff: named('usersAdmin', optional(yesNo)),
  /** Of its author, from 1. */
  level: named(['usersLeve', 'usersLevel', 'userLevel'], orElse(wholeNumber, 1)),
  rating: named(['rating', 'score'], optional(wholeStars)),
  content: optional(text),
  createTime: optional(catchTime),
  praiseNum: orElse(wholeNumber, 0),
  praised: named(['praise', 'isPraise'], orElse(yesNo, false)),
}

/** What a user says about a place of any kind. */
export type PlaceReview = RecordOf<typeof fields> & { tags: string[]; photos: string[] }

const readFields = record(fields)
/**
 * `known` is undefined when the fields cannot be read, as without an id; the review is then left
 * out as a whole.
 */
export const readPlaceReview: Reader<PlaceReview> = map(anyRecord, answer => {
  const known = readFields(answer)
  return known && { ...known, tags: tagsOf(answer), photos: collectImageUrls(answer) }
})

/** One text with commas, or a list; each tag once. */
function tagsOf({ tags, tagList }: LooseRecord): string[] {
  // `tagList` counts only when `tags` is null or missing; an empty `tags` text still wins and
  // gives no tags.
  const given = tags ?? tagList
  const list = typeof given === 'string' ? given.split(/[,，]/) : given
  return tagTexts(list) ?? []
}

export const readReviewPage = listPage(readPlaceReview)

interface TagCount {
  tag: string
  count: number
}

interface StarCount {
  stars: number
  /** Missing until the summary has been loaded. */
  count?: number
}

export interface ReviewSummary {
  /** Missing without reviews. */
  average?: number
  total: number
  /** How many gave 5 stars, 4 stars … 1 star. */
  counts: StarCount[]
  /** Most frequent first. */
  tags: TagCount[]
}

/**
 * Gives the five rows in fixed order, 5 stars first. Called without `countOf`, it gives rows
 * without counts, which can stand in until the summary is there.
 */
export const fiveCounts = (countOf: (stars: number) => number | undefined = () => undefined): StarCount[] =>
  [5, 4, 3, 2, 1].map(stars => ({ stars, count: countOf(stars) }))

/**
 * An entry without a readable `ratingType` cannot be placed and is not read; one without a number
 * counts as 0.
 */
const readStarCount = record({ ratingType: wholeNumber, ratingNum: orElse(wholeNumber, 0) })
const readSummaryFields = recordOrNone({
  average: named(['rating', 'score'], optional(number)),
  total: named(['commentTotal', 'commentNum'], orElse(wholeNumber, 0)),
  ratingList: orElse(listOf(readStarCount), []),
  tagFrequency: orElse(anyRecord, {}),
})

/**
 * An average is kept only if there are reviews, so a server's 0 for an unrated place does not show
 * as a rating. If two entries name the same stars, the last one wins; stars without an entry get
 * 0. Blank tags go, and a tag whose count cannot be read sorts as 0: { 人多: 1, 安静: '3' } gives 安静
 * before 人多.
 */
export const readReviewSummary: Reader<ReviewSummary> = map(
  readSummaryFields,
  ({ average, total, ratingList, tagFrequency }) => ({
    average: total > 0 ? average : undefined,
    total,
    counts: fiveCounts(
      stars => ratingList.findLast(({ ratingType }) => ratingType === stars)?.ratingNum ?? 0,
    ),
    tags: Object.entries(tagFrequency)
      .map(([tag, count]) => ({ tag, count: wholeNumber(count) ?? 0 }))
      .filter(({ tag }) => tag.trim() !== '')
      .sort((a, b) => b.count - a.count),
  }),
)
