import { wgs84 } from '../../base/coordinates'
import { askQuestion } from '../../common/popups/dialogs'
import { push } from '../../navigation/stack'
import { recordOwner } from '../../store/recordOwner'
import { markerEditorPage } from '../pages'
import { type UnsavedMarker, unsavedMarker } from './unsavedMarker'

/** At the start, for a form that the system has ended with the app. */
export async function offerUnsavedMarker(left: UnsavedMarker) {
  // By now the user may be filling in another one.
  if (left !== unsavedMarker.get() || left.owner !== recordOwner()) return
  const question = {
    title: '标记还没有保存',
    content: `应用上次关闭时，“${left.title || '新标记'}”还没有保存。`,
    confirm: '继续填写',
    cancel: '放弃',
  }
  const isWanted = await askQuestion(question)
  await unsavedMarker.remove()
  if (isWanted) await push(markerEditorPage, { position: wgs84(left.lat, left.lng), begun: left })
}
