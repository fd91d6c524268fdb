import { type LooseRecord, text, wholeNumber } from '../base/readers'
import type { RecordList } from '../store/RecordList'
import { type MergedBy, syncKinds } from '../store/syncKinds'
import { deletionIn, updateTimeIn } from './cloudRecord'
import type { PushEntry } from './pushChanges'
import { payloadIn, type SyncedKind, subjectOf } from './SyncedKind'
import { noteOf, putNote, syncNotes } from './syncNotes'

interface Dated {
  id: string
  createdAt: number
  updatedAt: number
  deletedAt?: number
}

interface Ways {
  /** Values for fields that the server leaves out. */
  otherwise: LooseRecord
  /** Whether every phone makes this record by itself. It is sent only once the user has changed it. */
  everyPhoneHas?(id: string): boolean
}

/** Records that are sent as a whole: of two changes the later one counts. */
export function newestWins<Kind extends MergedBy<'newest'>, T extends Dated>(
  kind: Kind,
  list: RecordList<T>,
  { otherwise, everyPhoneHas }: Ways,
): SyncedKind<Kind> & { countUnsent(): number } {
  const { payload } = syncKinds[kind]
  const word = payload.replace('Payload', '')

  /** The note under the record's name holds the time of the last change that the server has taken. */
  function isUnsent(record: T): boolean {
    const { id, createdAt, updatedAt } = record
    const sent = wholeNumber(noteOf(subjectOf(kind, id)))
    return sent === undefined ? !(everyPhoneHas?.(id) && createdAt === updatedAt) : sent !== updatedAt
  }

  function entryOf(record: T): PushEntry {
    const { id, updatedAt, deletedAt } = record
    const subject = subjectOf(kind, id)
    return {
      operation: {
        opId: `${word}_${id}_${updatedAt}`,
        opType: `${word}_${deletedAt === undefined ? 'upsert' : 'delete'}`,
        entityType: kind,
        localId: id,
        remoteId: null,
        [payload]: list.form.write(record),
      },
      subject,
      accepted: write => putNote(write, subject, updatedAt),
    }
  }

  return {
    kind,
    list,
    everyPhoneHas,
    /** Of those that are there; 0 until the phone's notes are read. */
    countUnsent: () =>
      syncNotes.loaded
        ? list.items.filter(record => record.deletedAt === undefined && isUnsent(record)).length
        : 0,
    async *unsent() {
      yield* list.items.filter(isUnsent).map(entryOf)
    },
    merge(write, change) {
      const said = payloadIn(kind, change)
      const id = text(said.id) ?? text(change.localId) ?? text(change.remoteId)
      if (!id) return
      const updatedAt = updateTimeIn(change, said)
      const here = list.get(id)
      if (here && here.updatedAt > updatedAt && isUnsent(here)) return
      const fields = Object.entries(said).filter(([, value]) => value !== null)
      const record = list.form.read({
        ...otherwise,
        ...Object.fromEntries(fields),
        id,
        createdAt: wholeNumber(said.createdAt) ?? updatedAt,
        updatedAt,
        deletedAt: deletionIn(change, said) || undefined,
      })
      if (!record) return
      write.put(list, record)
      putNote(write, subjectOf(kind, id), updatedAt)
    },
  }
}
