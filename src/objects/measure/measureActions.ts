/*
 * Asks before a measurement is hidden or deleted, then lets attempt run the change with a message
 * for success and one for failure.
 */
import { attempt } from '../../common/popups/attempt'
import { askQuestion, askToDelete } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { isVisible, setVisible } from '../chosenObject'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'

/** True when it is hidden now. */
export async function hideMeasurement(listed: MapObject): Promise<boolean> {
  const object = mapObjects.findLive(listed.id)
  // Looked up anew by id, since the listed object may be older than the store's. One already
  // hidden needs no question and counts as hidden.
  if (object && !isVisible(object)) {
    showToast('该测量已隐藏，可在文件夹内恢复')
    return true
  }
  const agreed = await askQuestion({
    title: '确认隐藏测量',
    content: '隐藏后地图不显示，可在文件夹内恢复。',
    confirm: '确认隐藏',
  })
  const done = '已隐藏测量，可在文件夹内恢复显示'
  // False after a refusal, without touching the store.
  return agreed && attempt(() => setVisible(listed, false), done, '测量隐藏失败，请稍后重试')
}

export async function deleteMeasurement({ id, title }: MapObject) {
  if (await askToDelete('测量', title))
    await attempt(() => mapObjects.delete(id), '测量已删除', '测量删除失败，请稍后重试')
}
