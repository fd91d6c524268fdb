/*
 * Shows, hides, edits, moves and deletes map objects, one at a time from a row or many together. A
 * row may hold an object that has changed or gone since, so the single actions start from what
 * `current` finds in the store. Moves and deletions of many share changeMany, whose boolean lets
 * the caller decide whether to keep its selection.
 */
import { attempt } from '../../common/popups/attempt'
import { askToDelete, showActionSheet } from '../../common/popups/dialogs'
import { isDoneTwice } from '../../common/popups/doubleTap'
import { push } from '../../navigation/stack'
import { isVisible, setVisible } from '../chosenObject'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { knownMarker, openMarkerEditor } from '../markers/openMarkerEditor'
import { objectName } from '../objectNames'
import { measurePropertiesPage } from '../pages'
import { presentOf } from '../presentOf'
import { pickTargetFolder } from './folderActions'

/**
 * Callers have to stop when this gives nothing.
 */
const current = (object: MapObject) => presentOf(mapObjects, object, '对象')

export async function toggleVisibility(listed: MapObject) {
  const object = current(listed)
  // The key holds the object's id, so quick taps on two different objects both count, while a
  // second one on the same object is ignored.
  if (!object || isDoneTwice(`show or hide ${object.id}`)) return
  // Read from the present object and not from the listed one, which may still show the state
  // before the last tap.
  const visible = !isVisible(object)
  await attempt(() => setVisible(object, visible), visible ? '对象已显示' : '对象已隐藏')
}

const edit = (object: MapObject) =>
  object.objectType === 'marker'
    ? openMarkerEditor(knownMarker(object))
    : push(measurePropertiesPage, { measurement: object })

async function move(object: MapObject) {
  const folderId = await pickTargetFolder(object.folderId)
  // Looked up once more, since the object may have gone while the user was choosing a folder.
  if (folderId && current(object))
    await attempt(() => mapObjects.change(object.id, { folderId }), '对象已移动')
}

async function deleteConfirmed(object: MapObject) {
  if (await askToDelete('对象', objectName(object)))
    await attempt(() => mapObjects.delete(object.id), '对象已删除')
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

/** All of them or none. Gives whether they were moved. */
export const moveMany = (objects: readonly MapObject[], folderId: string) =>
  changeMany(
    objects.filter(object => object.folderId !== folderId),
    ids => mapObjects.changeAll(ids, { folderId }),
    '移动',
  )

/**
 * Unlike moveMany it leaves none out, so the number in the toast is that of all objects given.
 */
export const deleteMany = (objects: readonly MapObject[]) =>
  changeMany(objects, ids => mapObjects.delete(...ids), '删除')

async function changeMany(
  objects: readonly MapObject[],
  change: (ids: readonly string[]) => Promise<void>,
  word: string,
): Promise<boolean> {
  const ids = objects.map(({ id }) => id)
  const failed = `${ids.length}条对象${word}失败，请稍后重试`
  // No ids count as a success, without a write or a toast. If 3 objects are selected and all lie
  // in the target already, moveMany passes on none and the caller clears its selection; if 1 of
  // them does, the toast speaks of 2.
  return ids.length === 0 || attempt(() => change(ids), `已${word}${ids.length}条对象`, failed)
}
