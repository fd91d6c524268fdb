/*
 * Carries out what the user can do with a marker: navigate, edit, hide and delete. The last three
 * first fetch the stored marker again, since the one passed in may be out of date, and stop when
 * there is none. Hiding and deleting then ask for confirmation, and their result tells the caller
 * whether the change was really made.
 */
import { convertCoordinates } from '../../base/coordinates'
import { attempt } from '../../common/popups/attempt'
import { askQuestion } from '../../common/popups/dialogs'
import { navigateWithMapApp } from '../../location/navigateWithMapApp'
import { setVisible } from '../chosenObject'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { presentOf } from '../presentOf'
import { markerAddress } from './markerAddress'
import { positionOf } from './markerFeature'
import { knownMarker, openMarkerEditor } from './openMarkerEditor'

const notSaved = '标记保存失败，请稍后重试'

/**
 * Adds the quotation marks itself, and falls back to a general phrase for a title that is empty or
 * only spaces.
 */
const nameOf = ({ title }: MapObject) => (title.trim() ? `“${title.trim()}”` : '该标记')

const current = (marker: MapObject) => presentOf(mapObjects, marker, '标记')

/**
 * The first name that is not blank wins: title, then known address, then a general word. The
 * position is converted to GCJ-02 before it is handed to the map app.
 */
export const navigateToMarker = (marker: MapObject) =>
  navigateWithMapApp(
    marker.title.trim() || markerAddress(marker) || '位置点',
    convertCoordinates(positionOf(marker), 'gcj02'),
  )

export async function editMarker(object: MapObject) {
  const marker = current(object)
  // Opens the editor with the stored marker, so that editing does not start from an old copy.
  if (marker) await openMarkerEditor(knownMarker(marker))
}

/** True when it has been hidden. */
export async function hideMarkerConfirmed(object: MapObject): Promise<boolean> {
  const marker = current(object)
  if (!marker) return false
  const agreed = await askQuestion({
    title: '确认隐藏标记',
    content: `${nameOf(marker)}隐藏后将不在地图显示，你可以在文件夹内重新开启显示。`,
    confirm: '确认隐藏',
  })
  const done = `已隐藏${nameOf(marker)}。可在文件夹内恢复显示。`
  // Refusing yields false without an attempt. The success text is built beforehand, from the
  // marker as it was when the question was asked.
  return agreed && attempt(() => setVisible(marker, false), done, notSaved)
}

/** True when it has been deleted. */
export async function deleteMarkerConfirmed(object: MapObject): Promise<boolean> {
  const marker = current(object)
  if (!marker) return false
  const agreed = await askQuestion({
    title: '确认删除标记',
    content: `删除${nameOf(marker)}后将不再出现在地图与文件夹列表，请谨慎操作。`,
    confirm: '确认删除',
    destructive: true,
  })
  // Deletes by id, and builds the message before the deletion runs, while the title is at hand.
  return agreed && attempt(() => mapObjects.delete(marker.id), `已删除${nameOf(marker)}`, notSaved)
}
