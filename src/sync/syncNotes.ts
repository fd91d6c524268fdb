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

/** Without a value, the note goes. */
export const putNote = (write: RecordWrite, name: string, value?: string | number) =>
  value === undefined ? write.remove(syncNotes, name) : write.put(syncNotes, { name, value: String(value) })
