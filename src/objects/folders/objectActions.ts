import { showActionSheet } from '../../common/overlays/dialogs'
import { showToast } from '../../common/overlays/toast'
import { orElse, yesNo } from '../../common/values'
import { push } from '../../navigation/stack'
import type { MapObject } from '../mapObject'
import { deleteMapObject, findLiveObject, moveMapObject, saveWithPendingUpsert } from '../mapObjectStore'
import { objectName } from '../objectNames'
import { markerEditorPage, measurePropertiesPage } from '../pages'
import { attempt } from './attempt'
import { pickTargetFolder } from './folderActions'
import { askToDelete } from './folderDialogs'

export const isVisible = ({ style }: MapObject) => orElse(yesNo, true)(style.visibleOnMap)!

/** As it is now: another window or a backup may have changed it. */
function current({ id }: MapObject): MapObject | undefined {
  const object = findLiveObject(id)
  if (!object) showToast('对象不存在或已删除')
  return object
}

export async function toggleVisibility(listed: MapObject) {
  const object = current(listed)
  if (!object) return
  const visibleOnMap = !isVisible(object)
  await attempt(async () => {
    await saveWithPendingUpsert(object.id, { style: { ...object.style, visibleOnMap } })
    showToast(visibleOnMap ? '对象已显示' : '对象已隐藏')
  })
}

const edit = (object: MapObject) =>
  object.objectType === 'marker'
    ? push(markerEditorPage, { marker: object })
    : push(measurePropertiesPage, { measurement: object })

async function move(object: MapObject) {
  const folderId = await pickTargetFolder(object.folderId)
  if (!folderId || !current(object)) return
  await attempt(async () => {
    await moveMapObject(object.id, folderId)
    showToast('对象已移动')
  })
}

async function deleteConfirmed(object: MapObject) {
  if (!(await askToDelete('对象', objectName(object)))) return
  await attempt(async () => {
    await deleteMapObject(object.id)
    showToast('对象已删除')
  })
}

export function showObjectActions(listed: MapObject) {
  const object = current(listed)
  if (!object) return
  void showActionSheet(
    [
      { label: '编辑', onPressed: () => void edit(object) },
      { label: '移动到其他文件夹', onPressed: () => void move(object) },
      { label: '删除', isDestructive: true, onPressed: () => void deleteConfirmed(object) },
    ],
    { title: objectName(object) },
  )
}

/** Gives those with which it failed; the user reads how many. */
export async function moveMany(objects: readonly MapObject[], folderId: string) {
  const others = objects.filter(object => object.folderId !== folderId)
  return forEach(others, '移动', ({ id }) => moveMapObject(id, folderId))
}

export const deleteMany = (objects: readonly MapObject[]) =>
  forEach(objects, '删除', ({ id }) => deleteMapObject(id))

async function forEach(
  objects: readonly MapObject[],
  word: string,
  change: (object: MapObject) => Promise<unknown>,
) {
  const failed: MapObject[] = []
  for (const object of objects) await change(object).catch(() => failed.push(object))
  const done = objects.length - failed.length
  const texts = [done > 0 && `已${word}${done}条对象`, failed.length > 0 && `${failed.length}条${word}失败`]
  const text = texts.filter(Boolean).join('，')
  if (text) showToast(text)
  return failed
}
