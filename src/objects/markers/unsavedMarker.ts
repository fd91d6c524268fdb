import { anyRecord, number, optional, type RecordOf, record, text, textOrEmpty } from '../../base/readers'
import { preference } from '../../store/preferences'

const fields = {
  /** Whose records the phone showed then. */
  owner: textOrEmpty,
  lat: number,
  lng: number,
  title: textOrEmpty,
  description: textOrEmpty,
  folderId: optional(text),
  style: anyRecord,
}
export type UnsavedMarker = RecordOf<typeof fields>

/** The new marker in the open form. It is still there after a start only if the system has ended the app. */
export const unsavedMarker = preference('unsaved_marker', record(fields))
