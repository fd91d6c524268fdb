import type { EditTimes } from '../base/editTimes'

/** What its angler decides of a catch, each by itself. Beside these, each photo counts as a part of its own. */
export const catchParts = [
  'fish',
  'fishTime',
  'content',
  'fishLength',
  'fishWeight',
  'waterDepth',
  'place',
  'showLocation',
  'isReleased',
  'isShared',
] as const
export type CatchPart = (typeof catchParts)[number]

/** The fields of a record that tell each part. */
export type PartFields<T> = Readonly<Record<CatchPart, readonly (keyof T)[]>>

export const photoPart = (photo: string) => `photos.${photo}`

/** A catch as it is known, with those parts as told that `edits` names. */
export function withEdits<T extends object>(known: T, told: T, edits: EditTimes, fields: PartFields<T>): T {
  const taken = catchParts.filter(part => part in edits).flatMap(part => fields[part])
  return { ...known, ...Object.fromEntries(taken.map(field => [field, told[field]])) }
}

/** The same for its photos. */
export function photosWithEdits(known: readonly string[], told: readonly string[], edits: EditTimes) {
  const isEdited = (photo: string) => photoPart(photo) in edits
  return [
    ...known.filter(photo => told.includes(photo) || !isEdited(photo)),
    ...told.filter(photo => isEdited(photo) && !known.includes(photo)),
  ]
}
