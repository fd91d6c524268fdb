import { autorun } from 'mobx'
import { anyText, listOf, optional, orElse, type RecordOf, record, text, wholeNumber } from '../base/readers'
import { uniqueMilliseconds } from '../base/uniqueTime'
import { logError } from '../platform/log'
import { preference, removeTextsOf } from './preferences'

/** Since when nobody is signed in, and the account to which new records belong meanwhile. */
const guestFields = { owner: orElse(anyText, ''), since: wholeNumber }
const handOverFields = { ...guestFields, to: orElse(anyText, ''), until: wholeNumber }
/** Records that were made while nobody was signed in, and are still to be moved to the account that signed in next. */
export type HandOver = RecordOf<typeof handOverFields>

/** The accounts that signed in on this phone first and last; missing before the first sign-in. */
const owners = preference(
  'record_owners',
  record({
    first: text,
    last: text,
    guest: optional(record(guestFields)),
    handOvers: orElse(listOf(record(handOverFields)), []),
  }),
)

let found: Promise<void> | undefined

/**
 * Settled once it is known who has signed in here before. A browser on a full phone can lose the preferences for good
 * and keep the records; a copy beside these then tells whose they are. Without it, whoever signs in next would get them.
 * As long as a full phone can't open it, every call tries again.
 */
export const findOwners = () =>
  (found ??= keepCopy().catch(error => {
    found = undefined
    logError('记录归属无法备份', error)
  }))

async function keepCopy() {
  const { LargeStore } = await import('./database')
  const copy = new LargeStore<NonNullable<ReturnType<typeof owners.get>>>('record_owners')
  const last = owners.stored() ? undefined : await copy.get('all')
  if (last && !owners.stored()) {
    await owners.set(last)
    beGuest()
  }
  autorun(() => {
    const known = owners.stored()
    if (known) copy.set('all', known).catch(error => logError('记录归属无法备份', error))
  })
}

const partings = new Set<() => void>()

/** Runs when another account signs in, while `recordOwner` is still the former one. */
export const beforeHandOver = (run: () => void) => void partings.add(run)

/** Makes the records on this phone those of this account, until another signs in. */
export function handRecordsTo(userId: string) {
  const { first = userId, last, guest, handOvers = [] } = owners.get() ?? {}
  if (last === userId && !guest) return
  if (last !== undefined && last !== userId) for (const run of partings) run()
  const to = nameOf(first, userId)
  // When the same user signs in again, the records are already his.
  const isAnother = guest !== undefined && guest.owner !== to
  const added = isAnother ? [{ ...guest, to, until: uniqueMilliseconds() }] : []
  void owners.set({ first, last: userId, handOvers: [...handOvers, ...added] })
  void removeTextsOf('guest')
}

/** Nobody is signed in. What is made here from now on will belong to the account that signs in next. */
export function beGuest() {
  const known = owners.get()
  if (known && !known.guest)
    void owners.set({ ...known, guest: { owner: recordOwner(), since: uniqueMilliseconds() } })
}

/** The earliest first. */
export const handOvers = (): readonly HandOver[] => owners.get()?.handOvers ?? []

export function handOverIsDone(done: HandOver) {
  const known = owners.get()
  if (known)
    void owners.set({ ...known, handOvers: known.handOvers.filter(({ until }) => until !== done.until) })
}

/** For an account that was removed for good: what a guest makes here from now on gets an owner of its own. */
export function leaveRecords() {
  const { first = '', last = '', handOvers = [] } = owners.get() ?? {}
  for (const run of partings) run()
  void owners.set({ first, last: `${last} gone`, handOvers })
  beGuest()
}

/**
 * Whose records are shown and changed: those of the account that last signed in here, also after a logout.
 * The first account has the empty name, under which lies what was made before any sign-in.
 */
export function recordOwner(): string {
  const { first, last } = owners.get() ?? {}
  return nameOf(first, last)
}

/** The number of the account to whom these records belong. */
export const accountOf = (owner: string): string => owner || (owners.get()?.first ?? '')

const nameOf = (first?: string, last = '') => (first === last ? '' : last)
