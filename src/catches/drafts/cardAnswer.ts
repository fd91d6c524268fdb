import {
  anyRecord,
  named,
  optional,
  orElse,
  type Reader,
  record,
  text,
  wholeNumber,
} from '../../base/readers'
import { isProtected } from '../../fish/fishDetail'
import type { CaughtFish } from '../../fish/fishEntries'
import { type CatchDraft, card } from './catchDraft'
import { changedDraft } from './changedDraft'
import { readFish } from './publishedCatch'

/** Where a card stands, in the server's numbers. */
export const cardStatus = { named: 2, saved: 3, cancelled: -1 }

const readCard = record({
  ...card,
  hash: orElse(text, ''),
  status: orElse(wholeNumber, 0),
  catchId: named('detailId', optional(text)),
})

/** What the server says of a card. */
export interface CardAnswer {
  card: NonNullable<CatchDraft['card']>
  status: number
  fish?: CaughtFish
  /** The catch that has come of it. */
  catchId?: string
}

export const readCardAnswer: Reader<CardAnswer> = answer => {
  const told = readCard(answer)
  if (!told) return undefined
  const { status, catchId, ...rest } = told
  const fish = readFish({ ...anyRecord(answer), maximumLength: anyRecord(answer)?.maxFishLength })
  return { card: { ...rest, isNamed: status >= cardStatus.named }, status, fish, catchId }
}

/**
 * A card with what the server says of it. What the user has said stays, and that a fish is a protected one, only he can
 * say.
 */
export const answered = (draft: CatchDraft, { card, fish }: CardAnswer): CatchDraft => ({
  ...changedDraft(draft, fish && !draft.fish && !isProtected(fish) ? { fish, isFishGuessed: true } : {}),
  card: { ...card, hash: draft.card?.hash ?? card.hash },
})
