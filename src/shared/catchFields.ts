import type { EditTimes } from '../base/editTimes'
import { withFields } from '../base/mergeRecords'
import {
  anyText,
  type LooseRecord,
  named,
  number,
  optional,
  orElse,
  type Reader,
  type RecordOf,
  type Shape,
  text,
  yesNo,
} from '../base/readers'
import type { Fields } from './signature'

/** Under which name a call or an answer has a field; missing where its documents know none. */
interface Names {
  /** The form publishes a catch or changes it. */
  save?: string
  /** A card of the quick record becomes one. */
  shareChat?: string
  /** So the server tells it again. */
  getCatchDetail?: string
  /** In those that lack it: our own server understands it all the same. */
  others?: string
}
export type CatchCall = Exclude<keyof Names, 'others'>

interface Field<T, R extends Reader<T> = Reader<T>> {
  /** What its angler decides by it. Fields of one decision go together, and the later decision holds. */
  decision: string
  names: Names
  /** In a draft on the phone, where its own name is that of this row. */
  stored: R
  /** From a call or an answer; nothing where it doesn't say. */
  read: Reader<T>
  write: (value: T, call: CatchCall) => unknown
  /**
   * Where the server keeps it, and under which name: what tells the place lies with the address, which others never get
   * where it is hidden. Missing for what has a column of its own.
   */
  kept?: `${'about' | 'address'}.${string}`
}

const everywhere = (name: string): Names => ({ save: name, shareChat: name, getCatchDetail: name })
const asItIs = (value: unknown) => value

/** Nobody has taken it where it is 0. */
const taken: Reader<number> = value => {
  const measure = number(value) ?? 0
  return measure > 0 && measure < 10_000 ? Number(measure.toFixed(3)) : undefined
}
const measure = (decision: string, names: Names, kept?: Field<number>['kept']) => ({
  decision,
  names,
  kept,
  stored: optional(number),
  read: taken,
  write: asItIs,
})
const flag = (decision: string, names: Names, kept?: Field<boolean>['kept'], usual = false) => ({
  decision,
  names,
  kept,
  stored: orElse(yesNo, usual),
  read: yesNo,
  write: (value: boolean) => (value ? 1 : 0),
})
/** Nobody has measured it: it is that of a usual fish of its species. */
const estimate = (decision: string, name: string, kept: Field<boolean>['kept']) => ({
  ...flag(decision, { shareChat: name, getCatchDetail: name, others: name }, kept),
  write: asItIs,
})

/**
 * All that is told of a catch beside its photos, its species and its place, which phone and server hold in forms of
 * their own. What is sent, answered, stored, read and merged follows from these rows.
 */
export const catchFields = {
  /** Milliseconds. */
  fishTime: {
    ...measure('fishTime', everywhere('fishTime')),
    read: (value: unknown) => {
      const time = number(value) ?? 0
      return time > 0 ? Math.round(time * (time < 1e11 ? 1000 : 1)) : undefined
    },
    write: (time: number, call: CatchCall) =>
      call === 'getCatchDetail' ? Math.floor(time / 1000) : Math.round(time),
  },
  content: {
    decision: 'content',
    names: everywhere('content'),
    kept: 'about.content',
    stored: orElse(anyText, ''),
    read: text,
    write: asItIs,
  },
  /** Centimetres. */
  fishLength: measure('fishLength', everywhere('fishLength'), 'about.length'),
  fishLengthEs: estimate('fishLength', 'fishLengthEs', 'about.isLengthEstimated'),
  /** Kilograms. */
  fishWeight: measure('fishWeight', everywhere('fishWeight')),
  fishWeightEs: estimate('fishWeight', 'fishWeightEs', 'about.isWeightEstimated'),
  /** Metres. */
  waterDepth: measure(
    'waterDepth',
    { save: 'waterDepth', getCatchDetail: 'waterDepth', others: 'waterDepth' },
    'address.depth',
  ),
  /** The species was recognised on a photo, and the angler has not chosen it himself. */
  isFishGuessed: flag('fish', { getCatchDetail: 'recognised', others: 'recognised' }, 'about.isRecognised'),
  /** Whether others may see the place. */
  showLocation: flag('showLocation', everywhere('addressOpen')),
  isReleased: flag('isReleased', everywhere('release'), 'about.isReleased'),
  /** Whether its angler wants others to see the catch. */
  isShared: flag('isShared', everywhere('shareFriends'), undefined, true),
}

type Rows = typeof catchFields
type StoredFields = { [Name in keyof Rows]: Rows[Name]['stored'] }
/** As phone and server know them. */
export type CatchFields = RecordOf<StoredFields>
type FieldName = keyof CatchFields

const rows = Object.entries(catchFields) as [FieldName, Field<unknown>][]
const shapeOf = (reader: (row: Field<unknown>) => Reader<unknown>): Shape =>
  Object.fromEntries(rows.map(([name, row]) => [name, reader(row)]))

export const storedFields = shapeOf(({ stored }) => stored) as StoredFields

const nameIn = ({ names }: Field<unknown>, call: CatchCall) => names[call] ?? names.others

/** Reads them from a call or an answer. What it doesn't say is missing. */
export const fieldsIn = (call: CatchCall) =>
  shapeOf(row => named(nameIn(row, call) ?? [], optional(row.read))) as {
    [Name in FieldName]: Reader<NonNullable<CatchFields[Name]>> & { optional: true }
  }

/** @param isOurs whether our own server hears it, which knows more names than the documents */
export function writeFields(call: CatchCall, fields: CatchFields, isOurs = true): Fields {
  const written: Record<string, unknown> = {}
  for (const [name, row] of rows) {
    const key = isOurs ? nameIn(row, call) : row.names[call]
    if (key !== undefined)
      written[key] = fields[name] === undefined ? undefined : row.write(fields[name], call)
  }
  return written as Fields
}

type Kept = 'about' | 'address'

/** What the server keeps beside its columns, by where it lies. */
export function writeKept(fields: Partial<CatchFields>): Record<Kept, LooseRecord> {
  const kept = { about: {}, address: {} } as Record<Kept, LooseRecord>
  for (const [name, row] of rows) {
    const [where, key = ''] = row.kept?.split('.') ?? []
    if (where) kept[where as Kept][key] = fields[name]
  }
  return kept
}

export function readKept(kept: Partial<Record<Kept, object>>): CatchFields {
  const read = rows.map(([name, row]) => {
    const [where, key = ''] = row.kept?.split('.') ?? []
    return [name, row.stored((kept[where as Kept] as LooseRecord | undefined)?.[key])]
  })
  return Object.fromEntries(read) as unknown as CatchFields
}

/** Where one side holds what the rows don't have: the fields that tell the species, and those that tell the place. */
export type OwnFields<T> = Readonly<Record<'fish' | 'place', readonly (keyof T)[]>>

/** Everything that an angler decides of a catch. Beside these, each photo counts by itself. */
export const decisions = [...new Set(['place', ...rows.map(([, { decision }]) => decision)])]

const photo = 'photos.'
export const photoDecision = (address: string) => photo + address
/** Of which photo it decides. */
export const photoIn = (decision: string) =>
  decision.startsWith(photo) ? decision.slice(photo.length) : undefined

/** For whoever knows the same photos by other names. */
export const withPhotosNamed = (edits: EditTimes, nameOf: (photo: string) => string): EditTimes =>
  Object.fromEntries(
    Object.entries(edits).map(([each, time]) => {
      const photo = photoIn(each)
      return [photo === undefined ? each : photoDecision(nameOf(photo)), time]
    }),
  )

export const fieldsOf = <T>(decision: string, own: OwnFields<T>): (FieldName | keyof T)[] => [
  ...rows.flatMap(([name, row]) => (row.decision === decision ? name : [])),
  ...((own as Partial<Record<string, readonly (keyof T)[]>>)[decision] ?? []),
]

/**
 * A catch as it is known `here`, with what `edits` names as it was told `there`. It keeps its last photo, as two phones
 * may have taken off one each.
 */
export function withDecisions<T extends { photos?: string[] }>(
  here: T,
  there: T,
  edits: EditTimes,
  own: OwnFields<T>,
): T {
  const fields = Object.keys(edits).flatMap(each =>
    photoIn(each) ? each : (fieldsOf(each, own) as string[]),
  )
  const merged = withFields(here, there, fields)
  return merged.photos?.length === 0 ? { ...merged, photos: here.photos } : merged
}
