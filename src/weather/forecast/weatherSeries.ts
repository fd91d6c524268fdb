import { anyRecord, type LooseRecord, listOf, text } from '../../base/readers'

// The answer has a series for each quantity, in which each hour or day has an entry.

export const entriesOf = (section: LooseRecord | undefined, name: string): LooseRecord[] =>
  listOf(anyRecord)(section?.[name]) ?? []

/** The day of an entry: "yyyy-MM-dd". */
export const dayKeyOf = (entry: LooseRecord) => text(entry.date)?.slice(0, 10) ?? ''

/** What the series tell of the same moment, each under its name. */
export function byMoment(section: LooseRecord = {}, keyOf: (entry: LooseRecord) => string) {
  const moments = new Map<string, LooseRecord>()
  for (const name of Object.keys(section)) {
    for (const entry of entriesOf(section, name)) {
      const key = keyOf(entry)
      moments.set(key, { ...moments.get(key), [name]: entry })
    }
  }
  return moments
}
