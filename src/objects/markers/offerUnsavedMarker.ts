import { askQuestion } from '../../common/popups/dialogs'
import { waitingPhotos } from '../../media/uploads/waitingPhotos'
import { push } from '../../navigation/stack'
import { mapObjects } from '../mapObjectStore'
import { markerEditorPage } from '../pages'
import { forgetUnsavedMarker, type UnsavedMarker, unsavedMarkers } from './unsavedMarker'

/** At the start, for a form that the system has ended with the app. */
export async function offerUnsavedMarker(left: UnsavedMarker) {
  await Promise.all([mapObjects.load(), waitingPhotos.load()])
  const { id, marker, title, position } = left
  // By now the user may be filling in another one, or be somebody else.
  if (left !== unsavedMarkers.get(id)) return
  const name = `“${title || marker?.title || '新标记'}”`
  const question = {
    title: '标记还没有保存',
    content: `应用上次关闭时，${name}${marker ? '的修改' : ''}还没有保存。`,
    confirm: '继续填写',
    cancel: '放弃',
  }
  if (!(await askQuestion(question))) return forgetUnsavedMarker(id)
  await push(markerEditorPage, { ...(marker ? { marker } : { position }), begun: left })
}
