import { anyRecord, type LooseRecord, listOf, number, text } from '../../base/readers'

/** The answer sends a list of dated entries for each quantity; this says what a quantity's entries tell. */
export type Series<T> = [name: string, read: (entry: LooseRecord) => Partial<T>][]

export const entriesOf = (section: LooseRecord | undefined, name: string): LooseRecord[] =>
  listOf(anyRecord)(section?.[name]) ?? []

/** The day of an entry: "yyyy-MM-dd". */
export const dayKeyOf = (entry: LooseRecord) => text(entry.date)?.slice(0, 10) ?? ''

export const metresPerSecond = (kmh: unknown) => {
  const speed = number(kmh)
  return speed === undefined ? undefined : speed / 3.6
}

/** Puts together what the series tell of the same moment. */
export function gather<T>(
  known: Map<string, Partial<T>>,
  section: LooseRecord | undefined,
  series: Series<T>,
  keyOf: (entry: LooseRecord) => string,
) {
  for (const [name, read] of series) {
    for (const entry of entriesOf(section, name)) {
      const present = Object.entries(read(entry)).filter(([, value]) => value !== undefined)
      const key = keyOf(entry)
      known.set(key, { ...known.get(key), ...(Object.fromEntries(present) as Partial<T>) })
    }
  }
  return known
}
