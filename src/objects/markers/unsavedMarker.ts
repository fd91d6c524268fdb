import { readWgs84 } from '../../base/coordinates'
import {
  anyRecord,
  flat,
  listOf,
  optional,
  type RecordOf,
  record,
  text,
  textOrEmpty,
} from '../../base/readers'
import { photosOf, removePhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { RecordList } from '../../store/RecordList'
import { writeRecords } from '../../store/writeRecords'
import { readMapObject, writeMapObject } from '../mapObject'

const fields = {
  /** That of the marker, or `new`. */
  id: text,
  /** As it was when the form was opened; missing for a new one. */
  marker: optional(readMapObject),
  position: flat(readWgs84),
  title: textOrEmpty,
  description: textOrEmpty,
  folderId: optional(text),
  style: anyRecord,
  /** Web addresses, and references to photos on this phone. */
  photos: listOf(text),
}
export type UnsavedMarker = RecordOf<typeof fields>

/** What stands in an open marker form. It is still there after a start only if the system has ended the app. */
export const unsavedMarkers = new RecordList<UnsavedMarker>('unsaved_markers', {
  read: record(fields),
  write: ({ marker, position, ...form }) => ({
    ...form,
    ...position,
    marker: marker && writeMapObject(marker),
  }),
})

/** Once the form is saved or left. Photos that were saved belong to their marker by now. */
export async function forgetUnsavedMarker(id: string) {
  await waitingPhotos.load()
  await writeRecords(write => {
    write.remove(unsavedMarkers, id)
    for (const photo of photosOf('marker', id)) removePhoto(write, photo.id)
  })
}
