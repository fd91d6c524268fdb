/**
 * Readers turn loose JSON (the server's answers, stored texts, scanned codes) into typed records.
 * `undefined` says that a value is missing or unreadable; nothing is made up for it.
 */
export interface Reader<T> {
  (value: unknown): T | undefined
  /** The keys under which a record's field is looked up, when its own name is not the one; `flat` has all of them. */
  keys?: readonly string[] | 'all'
  optional?: true
}
interface OptionalReader<T> extends Reader<T> {
  optional: true
}
export type LooseRecord = Record<string, unknown>

export type Shape = Record<string, Reader<unknown>>
type ValueOf<R> = R extends Reader<infer T> ? T : never
type OptionalKeys<S extends Shape> = { [K in keyof S]: S[K] extends { optional: true } ? K : never }[keyof S]
type Flat<T> = { [K in keyof T]: T[K] }
export type RecordOf<S extends Shape> = Flat<
  { [K in Exclude<keyof S, OptionalKeys<S>>]: ValueOf<S[K]> } & { [K in OptionalKeys<S>]?: ValueOf<S[K]> }
>

const wholeNumberText = /^[+-]?\d+$/
const decimalText = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i

/** A text with something in it; numbers count by their digits, "null" and blanks as missing. */
export const text: Reader<string> = value => {
  if (typeof value !== 'string' && typeof value !== 'number') return undefined
  const trimmed = String(value).trim()
  return trimmed === '' || trimmed.toLowerCase() === 'null' ? undefined : trimmed
}

/** What a user has written, as it stands. */
export const anyText: Reader<string> = value =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : undefined

export const number: Reader<number> = value => {
  if (typeof value === 'number') return Number.isFinite(value) ? value : undefined
  if (typeof value !== 'string' || !decimalText.test(value.trim())) return undefined
  const parsed = Number(value)
  return Number.isFinite(parsed) ? parsed : undefined
}

/** Numbers lose their fraction; a text must hold a whole number. */
export const wholeNumber: Reader<number> = value => {
  if (typeof value === 'string' && !wholeNumberText.test(value.trim())) return undefined
  const parsed = number(value)
  return parsed === undefined ? undefined : Math.trunc(parsed)
}

export const yesNo: Reader<boolean> = value => {
  if (typeof value === 'boolean') return value
  if (typeof value === 'number') return value !== 0
  if (typeof value !== 'string') return undefined
  const word = value.trim().toLowerCase()
  return word === 'true' || word === '1' ? true : word === 'false' || word === '0' ? false : undefined
}

/** Anything else says no. */
export const isTrue: Reader<boolean> = value => value === true

export const anyRecord: Reader<LooseRecord> = value =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as LooseRecord) : undefined

export function oneOf<T extends string | number>(...allowed: readonly T[]): Reader<T> {
  return value => allowed.find(each => each === value)
}

/** More than most lists of the app need, and no more than a screen can draw at once. */
const usualMost = 1000

/** For what the map draws: shapes have many corners, and a picture of the land many places. */
export const wholeMap = 100_000

/** For what a station measures in a year, every quarter of an hour at most, and for all species that there are. */
export const wholeRecord = 40_000

/** An odd entry is skipped, the others stay. What a list holds beyond `most` is left out, and noted. */
export function listOf<T>(reader: Reader<T>, most = usualMost): Reader<T[]> {
  return value => {
    if (!Array.isArray(value)) return undefined
    if (value.length > most) noteUnreadable?.(`第${most}项以后`)
    return value
      .slice(0, most)
      .map(entry => reader(entry))
      .filter(entry => entry !== undefined)
  }
}

/** For an answer that is a list: where it would be empty, some servers say null or nothing. */
export const listOrNone = <T>(reader: Reader<T>, most?: number): Reader<T[]> => {
  const read = listOf(reader, most)
  return value => read(value ?? [])
}

export function optional<T>(reader: Reader<T>): OptionalReader<T> {
  return Object.assign((value: unknown) => reader(value), { keys: reader.keys, optional: true as const })
}

export function orElse<T>(reader: Reader<T>, fallback: T): Reader<T> {
  return Object.assign((value: unknown) => reader(value) ?? fallback, { keys: reader.keys })
}

export const textOrEmpty = orElse(text, '')

/** The first of these keys that holds a readable value gives the field. */
export function named<R extends Reader<unknown>>(keys: string | readonly string[], reader: R): R {
  const wrapped = (value: unknown) => reader(value)
  return Object.assign(wrapped, { ...reader, keys: typeof keys === 'string' ? [keys] : keys }) as R
}

/** For a field whose parts lie beside the record's other fields, and not in a record of their own. */
export const flat = <R extends Reader<unknown>>(reader: R): R =>
  Object.assign((value: unknown) => reader(value), { ...reader, keys: 'all' }) as R

export function map<T, U>(reader: Reader<T>, change: (value: T) => U | undefined): Reader<U> {
  const changed = (value: unknown) => {
    const read = reader(value)
    return read === undefined ? undefined : change(read)
  }
  return Object.assign(changed, { keys: reader.keys })
}

/** For a list whose entries must differ in something, such as their ids: of several alike the first stays. */
export const eachOnce = <T>(list: Reader<T[]>, keyOf: (entry: T) => unknown): Reader<T[]> =>
  map(list, entries => {
    const known = new Set()
    return entries.filter(entry => known.size < known.add(keyOf(entry)).size)
  })

/** Tags, names and other short texts about one thing. */
export const tagTexts = eachOnce(listOf(text, 100), tag => tag)

const yearTenThousand = 253_402_300_800

/** Seconds since 1970; 0 and what no calendar knows stand for none. */
export const moment: Reader<Date> = map(number, seconds =>
  seconds > 0 && seconds < yearTenThousand ? new Date(seconds * 1000) : undefined,
)
/** As `moment` reads them. */
export const secondsOf = (time: Date) => time.getTime() / 1000

/** A record is unreadable as a whole when a field that is not optional is. */
export function record<S extends Shape>(shape: S): Reader<RecordOf<S>> {
  const fields = Object.entries(shape)
  return value => {
    const source = anyRecord(value)
    if (!source) return undefined
    const result: LooseRecord = {}
    for (const [name, reader] of fields) {
      const field = readField(source, name, reader)
      if (field !== undefined) result[name] = field
      else if (!reader.optional) return undefined
    }
    return result as RecordOf<S>
  }
}

/** For an answer that is about a list: where there is nothing to tell, some servers say null or nothing. */
export const recordOrNone = <S extends Shape>(shape: S): Reader<RecordOf<S>> => {
  const read = record(shape)
  return value => read(value ?? {})
}

/**
 * The stored form of what `record` reads. A missing value is written as such, since a key left out keeps what is
 * stored, and other phones expect every key.
 */
export function recordWriter<S extends Shape>(shape: S): (value: RecordOf<S>) => LooseRecord {
  const mayMiss = Object.keys(shape).filter(name => shape[name]?.optional)
  return value => {
    const written: LooseRecord = { ...value }
    for (const name of mayMiss) written[name] ??= null
    return written
  }
}

/** What a record has under the first of these keys that holds a readable value. */
export const inside = <T>(keys: string | readonly string[], reader: Reader<T>): Reader<T> =>
  map(record({ value: named(keys, reader) }), ({ value }) => value as T)

/** For a field that lies deeper in the record: `under('wind.speed', number)`. */
export function under<T>(path: string, reader: Reader<T>): Reader<T> {
  const [name = '', ...deeper] = path.split('.')
  return named(
    name,
    deeper.reduceRight<Reader<T>>((inner, key) => inside(key, inner), reader),
  )
}

let noteUnreadable: ((field: string) => void) | undefined

/** Names the fields of records that hold something which their readers can't make out, and what lists leave out. */
export function watchUnreadable<T>(read: () => T, found: (field: string) => void): T {
  const outer = noteUnreadable
  noteUnreadable = found
  try {
    return read()
  } finally {
    noteUnreadable = outer
  }
}

/** Servers write "", "null", 0 or false where they have no value. */
const saysSomething = (value: unknown) =>
  Boolean(value) && (typeof value !== 'string' || text(value) !== undefined)

function readField(source: LooseRecord, name: string, reader: Reader<unknown>): unknown {
  if (reader.keys === 'all') return reader(source)
  const keys = reader.keys ?? [name]
  const present = keys.filter(key => source[key] !== undefined && source[key] !== null)
  for (const key of present) {
    const value = reader(source[key])
    if (value !== undefined) return value
  }
  if (present.length === 0) return reader(undefined)
  const odd = present.find(key => saysSomething(source[key]))
  if (odd !== undefined) noteUnreadable?.(odd)
  return undefined
}

/** A text that holds JSON, read like a value. */
export function jsonText<T>(reader: Reader<T>): Reader<T> {
  return value => {
    if (typeof value !== 'string') return undefined
    try {
      return reader(JSON.parse(value))
    } catch {
      return undefined
    }
  }
}
