import { wgs84 } from '../../base/coordinates'
import {
  listOf,
  map,
  number,
  oneOf,
  optional,
  type RecordOf,
  record,
  text,
  textOrEmpty,
} from '../../base/readers'
import { preference } from '../../store/preferences'

const fields = {
  /** Whose records the phone showed then. */
  owner: textOrEmpty,
  kind: oneOf('distance', 'area'),
  points: listOf(map(record({ lat: number, lng: number }), ({ lat, lng }) => wgs84(lat, lng))),
  /** The saved measurement that is drawn anew. */
  editedId: optional(text),
}
export type UnsavedDrawing = RecordOf<typeof fields>

/** The measurement on the map. It is still there after a start only if the system has ended the app. */
export const unsavedDrawing = preference('unsaved_drawing', record(fields))
