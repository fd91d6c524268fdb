import { readGcj02 } from '../../base/coordinates'
import { readEditTimes } from '../../base/editTimes'
import {
  anyRecord,
  flat,
  listOf,
  map,
  named,
  optional,
  orElse,
  type Reader,
  record,
  text,
} from '../../base/readers'
import { catchTime } from '../../caught/catchTime'
import { type CaughtFish, readCaughtFish } from '../../fish/fishEntries'
import { fieldsIn } from '../../shared/catchFields'
import { type CatchDraft, type CatchWords, newDraft, wordsOf } from './catchDraft'

/** Without a species of its own, the answer would lend it the catch's id. */
export const readFish: Reader<CaughtFish> = answer =>
  text(anyRecord(answer)?.fishId) ? readCaughtFish(answer) : undefined

const readPlace = record({
  position: flat(readGcj02),
  address: optional(text),
  adCode: optional(text),
  district: named('adName', optional(text)),
  provinceCode: optional(text),
  province: named('provinceName', optional(text)),
  cityCode: optional(text),
  city: named('cityName', optional(text)),
})

/** Servers write the time in several ways. */
export const toldFields = {
  ...fieldsIn('getCatchDetail'),
  fishTime: optional(map(catchTime, time => time.getTime())),
}

const readPublished = record({
  ...toldFields,
  catchId: named(['id', 'catchId'], text),
  /** As the server names them, to which they go back. */
  photos: named('picList', orElse(listOf(text), [])),
  stamped: named('stampedList', optional(listOf(text))),
  place: optional(flat(readPlace)),
  fish: optional(flat(readFish)),
  known: named('edits', orElse(readEditTimes, {})),
  withheldFor: optional(text),
})

/** Who may see a catch. */
export type Audience = Partial<Pick<CatchWords, 'showLocation' | 'isShared'>>

/**
 * A published catch as a draft that would leave it as it is. Where an answer doesn't tell its audience, that holds which
 * the phone has `known`, else nobody else sees it until its angler says so.
 */
export const publishedCatch = ({ showLocation, isShared }: Audience = {}): Reader<CatchDraft> =>
  map(readPublished, published => {
    const draft = newDraft({
      fishLengthEs: false,
      fishWeightEs: false,
      showLocation: showLocation ?? false,
      isShared: isShared ?? false,
      ...published,
      id: `edit-${published.catchId}`,
    })
    return { ...draft, before: wordsOf(draft) }
  })

export const readPublishedCatch = publishedCatch()
