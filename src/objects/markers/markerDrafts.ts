import { readWgs84 } from '../../base/coordinates'
import {
  anyRecord,
  flat,
  isTrue,
  optional,
  type RecordOf,
  record,
  text,
  textOrEmpty,
} from '../../base/readers'
import { draftFields } from '../../media/FormDraft'
import { RecordList } from '../../store/RecordList'
import { readMapObject, writeMapObject } from '../mapObject'

const fields = {
  /** The id is that of the marker, or one of the form's own. */
  ...draftFields,
  /** As it was when the form was opened; missing for a new one. */
  marker: optional(readMapObject),
  position: flat(readWgs84),
  /** Nobody has pointed at the place: the map just stood there. */
  isMapMiddle: isTrue,
  title: textOrEmpty,
  description: textOrEmpty,
  folderId: optional(text),
  style: anyRecord,
}
export type MarkerDraft = RecordOf<typeof fields>

/** What stands in marker forms. It is still there after a start only if the app was ended before the user was done. */
export const markerDrafts = new RecordList<MarkerDraft>('unsaved_markers', {
  read: record(fields),
  write: ({ marker, position, ...form }) => ({
    ...form,
    ...position,
    marker: marker && writeMapObject(marker),
  }),
})
