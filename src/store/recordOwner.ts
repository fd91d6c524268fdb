import { autorun, when } from 'mobx'
import {
  anyText,
  isTrue,
  listOf,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  wholeNumber,
} from '../base/readers'
import { uniqueMilliseconds } from '../base/uniqueTime'
import { logError } from '../platform/log'
import { preference, removeTextsOf } from './preferences'

/** Since when nobody is signed in, and whose records are shown and changed meanwhile. */
const guestFields = {
  owner: orElse(anyText, ''),
  since: wholeNumber,
  /** The user has signed out, and a guest has records of his own. Else the login has ended by itself. */
  signedOut: isTrue,
}
const handOverFields = { ...guestFields, to: orElse(anyText, '') }
/** Records that were made while nobody was signed in, and are still to be moved to the account that signed in next. */
export type HandOver = RecordOf<typeof handOverFields>

const readOwners = record({
  /** The accounts that signed in on this phone first and last. */
  first: text,
  last: text,
  guest: optional(record(guestFields)),
  /** Who signed in after the last guest. */
  heir: optional(record({ since: wholeNumber, to: anyText })),
  handOvers: orElse(listOf(record(handOverFields)), []),
  /** Accounts that were removed for good, whose records are still to go. */
  gone: orElse(listOf(text), []),
})
type Owners = NonNullable<ReturnType<typeof readOwners>>

/** Missing before the first sign-in. */
const owners = preference('record_owners', readOwners)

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
  const copy = new LargeStore<Owners>('record_owners')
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

/** Runs when somebody signs out or another account signs in, while `recordOwner` is still the former one. */
export const beforeHandOver = (run: () => void) => void partings.add(run)

/** Makes the records on this phone those of this account, until another signs in. */
export function handRecordsTo(userId: string) {
  const { first = userId, last, guest, handOvers = [], gone = [] } = owners.get() ?? {}
  if (last === userId && !guest) return
  if (last !== undefined && last !== userId) for (const run of partings) run()
  const to = nameOf(first, userId)
  // When a login has only expired and the same user is back, the records are already his.
  const isHandedOver = guest !== undefined && (guest.signedOut || guest.owner !== to)
  const added = isHandedOver ? [{ ...guest, to }] : []
  void owners.set({
    first,
    last: userId,
    heir: guest && { since: guest.since, to },
    handOvers: [...handOvers, ...added],
    // A server that was put back to an earlier day may know the account again.
    gone: gone.filter(id => id !== userId),
  })
  void removeTextsOf('guest')
}

/**
 * Nobody is signed in. What is made here from now on will belong to the account that signs in next. Whoever has signed out
 * finds his records again when he is back; a login that ends by itself leaves them in sight, as at sea nobody can sign in.
 */
export function beGuest({ signedOut = false } = {}) {
  const known = owners.get()
  if (!known || known.guest) return
  const since = uniqueMilliseconds()
  if (signedOut) for (const run of partings) run()
  void owners.set({
    ...known,
    guest: { owner: signedOut ? ofGuest + since : recordOwner(), since, signedOut },
  })
}

/** Tells what a guest makes from all else; missing while somebody is signed in. */
export const guestNow = (): number | undefined => owners.get()?.guest?.since

/** The last user has signed out, and nobody has signed in since. */
export const hasSignedOut = () => owners.get()?.guest?.signedOut === true

/** The last login on this phone has ended by itself, and nobody has signed in since. */
export function hasLostLogin(): boolean {
  const { guest } = owners.get() ?? {}
  return guest !== undefined && !guest.signedOut
}

/** The earliest first. */
export const handOvers = (): readonly HandOver[] => owners.get()?.handOvers ?? []

export function handOverIsDone({ since, owner }: HandOver) {
  const known = owners.get()
  if (!known) return
  const left = known.handOvers.filter(each => each.since !== since || each.owner !== owner)
  void owners.set({ ...known, handOvers: left })
}

/** For an account that was removed for good and has signed out: its records are still to go. */
export function leaveRecordsOf(userId: string) {
  const known = owners.get()
  if (known && !known.gone.includes(userId)) void owners.set({ ...known, gone: [...known.gone, userId] })
}

/** Accounts whose records are still to be removed. */
export const goneAccounts = (): readonly string[] => owners.get()?.gone ?? []

export function recordsAreGone(userId: string) {
  const known = owners.get()
  if (known) void owners.set({ ...known, gone: known.gone.filter(id => id !== userId) })
}

/**
 * Whose records are shown and changed. The first account has the empty name, under which lies what was made before any
 * sign-in.
 */
export function recordOwner(): string {
  const { first, last, guest } = owners.get() ?? {}
  return guest ? guest.owner : nameOf(first, last)
}

/** The number of the account to whom these records belong. */
export const accountOf = (owner: string): string => owner || (owners.get()?.first ?? '')

export const ownerOf = (userId: string): string => nameOf(owners.get()?.first, userId)

/** Begins the owners of what guests make after somebody has signed out, until it goes to whoever signs in next. */
const ofGuest = 'guest '
export const isGuestsOwn = (owner: string) => owner.startsWith(ofGuest)

const nameOf = (first?: string, last = '') => (first === last ? '' : last)

/** Whoever begins something now, such as a form. A guest stays the same when he signs in. */
export function beginner() {
  const since = guestNow()
  const owner = recordOwner()
  const isHere = () => {
    const { guest: now, heir } = owners.get() ?? {}
    if (since !== undefined && now?.since === since) return true
    if (now?.signedOut) return false
    return recordOwner() === (since !== undefined && heir?.since === since ? heir.to : owner)
  }
  /** Stores something of his, once all that he has stored before lies where it will. After him, nothing happens. */
  const store = (run: () => void) =>
    void when(
      () => !handOvers().some(each => each.since === since),
      () => isHere() && run(),
    )
  return { isHere, store }
}
