import { readWgs84 } from '../../base/coordinates'
import { listOf, oneOf, optional, type RecordOf, record, text } from '../../base/readers'
import { RecordList } from '../../store/RecordList'

const fields = {
  id: text,
  kind: oneOf('distance', 'area'),
  points: listOf(readWgs84),
  /** The saved measurement that is drawn anew. */
  editedId: optional(text),
}
export type UnsavedDrawing = RecordOf<typeof fields>

/** The measurement on the map. It is still there after a start only if the system has ended the app. */
export const unsavedDrawings = new RecordList<UnsavedDrawing>('unsaved_drawings', {
  read: record(fields),
})
