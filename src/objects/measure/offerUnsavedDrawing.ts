import { askQuestion } from '../../common/popups/dialogs'
import { homeMap } from '../../map/homeMap'
import { mapObjects } from '../mapObjectStore'
import { MeasureController } from './MeasureController'
import { toolNames } from './measureRecord'
import { type UnsavedDrawing, unsavedDrawings } from './unsavedDrawing'

/** At the start, for a measurement that the system has ended with the app. */
export async function offerUnsavedDrawing(left: UnsavedDrawing) {
  await mapObjects.load()
  // By now the user may be drawing another one, or be somebody else.
  if (left !== unsavedDrawings.get(left.id)) return
  const question = {
    title: '测量还没有保存',
    content: `应用上次关闭时，“${toolNames[left.kind]}”画的点还没有保存。`,
    confirm: '继续测量',
    cancel: '放弃',
  }
  if (await askQuestion(question)) homeMap.go(home => home.overlay(MeasureController).goOn(left))
  else await unsavedDrawings.remove(left.id)
}
