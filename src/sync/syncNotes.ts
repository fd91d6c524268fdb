import { type RecordOf, record, text } from '../base/readers'
import { RecordList } from '../store/RecordList'
import type { RecordWrite } from '../store/writeRecords'

const fields = { name: text, value: text }

/** What the phone remembers of earlier exchanges with the server for each account, by names. */
export const syncNotes = new RecordList<RecordOf<typeof fields>>('map_sync_notes', {
  id: 'name',
  read: record(fields),
})

export const noteOf = (name: string): string | undefined => syncNotes.get(name)?.value

export const putNote = (write: RecordWrite, name: string, value: string | number) =>
  write.put(syncNotes, { name, value: String(value) })

export const removeNote = (write: RecordWrite, name: string) => write.remove(syncNotes, name)
