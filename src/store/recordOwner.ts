import { anyText, optional, orElse, type RecordOf, record, text, wholeNumber } from '../base/readers'
import { uniqueMilliseconds } from '../base/uniqueTime'
import { preference } from './preferences'

const guestFields = { owner: orElse(anyText, ''), since: wholeNumber }
/** Under whose name lies what has been made here since nobody was signed in. */
export type Guest = RecordOf<typeof guestFields>

/** The accounts that signed in on this phone first and last; missing before the first sign-in. */
const owners = preference(
  'record_owners',
  record({ first: text, last: text, guest: optional(record(guestFields)) }),
)

const partings = new Set<() => void>()

/** Runs while the records are still those of the former account, before another one's take their place. */
export const beforeHandOver = (run: () => void) => void partings.add(run)

/** Makes the records on this phone those of this account, until another signs in. */
export function handRecordsTo(userId: string) {
  const { first = userId, last, guest } = owners.get() ?? {}
  if (last !== undefined && last !== userId) for (const run of partings) run()
  if (last !== userId) void owners.set({ first, last: userId, guest })
  // Whoever comes back keeps what he has made meanwhile.
  else if (guest?.owner === recordOwner()) guestIsDone(guest)
}

/** Nobody is signed in. What is made here from now on goes along with whoever signs in next. */
export function beGuest() {
  const known = owners.get()
  const owner = recordOwner()
  if (known && known.guest?.owner !== owner)
    void owners.set({ ...known, guest: { owner, since: uniqueMilliseconds() } })
}

/** Whose records somebody else has left behind, who is signed in now. */
export function formerGuest(): Guest | undefined {
  const guest = owners.get()?.guest
  return guest?.owner === recordOwner() ? undefined : guest
}

/** Unless another has come by now. */
export function guestIsDone({ owner }: Guest) {
  const known = owners.get()
  if (known?.guest?.owner === owner) void owners.set({ ...known, guest: undefined })
}

/** Leaves behind an account that is gone for good: what a guest makes here from now on lies under another name. */
export function leaveRecords() {
  const { first = '', last = '' } = owners.get() ?? {}
  for (const run of partings) run()
  void owners.set({ first, last: `${last} gone` })
  beGuest()
}

/**
 * Whose records are shown and changed: those of the account that last signed in here, also after a logout.
 * The first account has the empty name, under which lies what was made before any sign-in.
 */
export function recordOwner(): string {
  const { first, last } = owners.get() ?? {}
  return first === last ? '' : (last ?? '')
}
