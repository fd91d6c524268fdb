import { record, text } from '../base/values'
import { preference } from './preferences'

/** The accounts that signed in on this phone first and last; missing before the first sign-in. */
const owners = preference('record_owners', record({ first: text, last: text }))

const partings = new Set<() => void>()

/** Runs while the records are still those of the former account, before another one's take their place. */
export const beforeHandOver = (run: () => void) => void partings.add(run)

/** Makes the records on this phone those of this account, until another signs in. */
export function handRecordsTo(userId: string) {
  const { first = userId, last } = owners.get() ?? {}
  if (last === userId) return
  if (last !== undefined) for (const run of partings) run()
  void owners.set({ first, last: userId })
}

/** Leaves behind an account that is gone for good: what a guest makes here from now on lies under another name. */
export function leaveRecords() {
  const { first = '', last = '' } = owners.get() ?? {}
  for (const run of partings) run()
  void owners.set({ first, last: `${last} gone` })
}

/**
 * Whose records are shown and changed: those of the account that last signed in here, also after a logout.
 * The first account has the empty name, under which lies what was made before any sign-in.
 */
export function recordOwner(): string {
  const { first, last } = owners.get() ?? {}
  return first === last ? '' : (last ?? '')
}

/** The key of a preference that belongs to this account. */
export const ownKey = (key: string, owner = recordOwner()) => (owner ? `${key}@${owner}` : key)
