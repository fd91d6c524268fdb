import { wgs84 } from '../../base/coordinates'
import { anyRecord, number, optional, type RecordOf, record, text, textOrEmpty } from '../../base/readers'
import { askQuestion } from '../../common/popups/dialogs'
import { push } from '../../navigation/stack'
import { preference } from '../../store/preferences'
import { recordOwner } from '../../store/recordOwner'
import { markerEditorPage } from '../pages'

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

export async function offerUnsavedMarker(left: UnsavedMarker) {
  if (left.owner !== recordOwner()) return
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
