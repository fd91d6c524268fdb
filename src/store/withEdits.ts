import { compareStructural } from 'mobx'
import type { LooseRecord } from '../base/readers'

/**
 * What a form makes of an object: the keys that were changed since it opened, and the others as they are now, since
 * another phone may have changed them meanwhile. Keys that the object lacks come from the form.
 */
export function keysWithEdits(now: LooseRecord, opened: object, edited: object): LooseRecord {
  const before = opened as LooseRecord
  const changed = Object.entries(edited).filter(([key, value]) => !compareStructural(before[key], value))
  return { ...edited, ...now, ...Object.fromEntries(changed) }
}

/** The same for a list: it gains what was added in the form, and loses what was taken off there. */
export const entriesWithEdits = <T>(now: readonly T[], opened: readonly T[], edited: readonly T[]): T[] => [
  ...now.filter(each => edited.includes(each) || !opened.includes(each)),
  ...edited.filter(each => !opened.includes(each) && !now.includes(each)),
]
