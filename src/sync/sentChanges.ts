import type { SyncKind } from '../store/syncKinds'
import type { RecordWrite } from '../store/writeRecords'
import { noteOf, putNote, removeNote } from './syncNotes'

/**
 * The changes of a record that went out and were not answered: the server may have taken any of them. When it then
 * reports one, no other phone has changed the record.
 */
export const sentChanges = (kind: SyncKind, id: string): string[] =>
  // Older versions noted those of tracks without their kind.
  (noteOf(nameOf(kind, id)) ?? noteOf(`track_sent ${id}`))?.split(' ') ?? []

export const putSentChanges = (write: RecordWrite, kind: SyncKind, id: string, opIds: string[]) =>
  opIds.length > 0
    ? putNote(write, nameOf(kind, id), [...new Set(opIds)].join(' '))
    : removeNote(write, nameOf(kind, id))

const nameOf = (kind: SyncKind, id: string) => `sent ${kind} ${id}`
