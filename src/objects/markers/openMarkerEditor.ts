import { convertCoordinates, type Position } from '../../base/coordinates'
import { randomId } from '../../base/randomId'
import { systemAlbum } from '../../media/choosePhotos'
import { FormDraft } from '../../media/FormDraft'
import { push } from '../../navigation/stack'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { markerEditorPage } from '../pages'
import { type MarkerDraft, markerDrafts } from './markerDrafts'
import { positionOf } from './markerFeature'
import { markerDisplayOf, markerStyleFromJson, newMarkerStyle, storedStyle } from './markerStyle'

/** What a marker form is about; a form that was begun before is about the same. */
type Subject = Pick<MarkerDraft, 'id' | 'marker' | 'position' | 'isMapMiddle'>

/** Gives the marker once it is stored. */
export const openMarkerEditor = async (subject: Subject) =>
  push(markerEditorPage, { form: await openMarkerForm(subject) })

export function knownMarker(listed: MapObject): Subject {
  // Its photos may have gone up since it was listed.
  const marker = mapObjects.findLive(listed.id) ?? listed
  return { id: marker.id, marker, position: positionOf(marker), isMapMiddle: false }
}

export const newMarker = (position: Position, isMapMiddle = false): Subject => ({
  id: randomId(),
  position: convertCoordinates(position, 'wgs84'),
  isMapMiddle,
})

/** With what was left in it. */
export async function openMarkerForm(subject: Subject): Promise<FormDraft<MarkerDraft>> {
  await markerDrafts.load().catch(() => undefined)
  // What was begun changes the marker as it was then.
  const { id, marker, position, isMapMiddle } = markerDrafts.get(subject.id) ?? subject
  const { title = '', description = '', folderId, attachments } = marker ?? {}
  const look = marker ? markerStyleFromJson(marker.style) : newMarkerStyle()
  const style = storedStyle(look, markerDisplayOf(marker?.style ?? {}))
  return FormDraft.open(
    markerDrafts,
    { id, marker, position, isMapMiddle, title, description, folderId, style },
    {
      kind: 'marker',
      stored: attachments,
      most: 3,
      full: '最多可添加3张图片',
      sources: { 从相册选择: systemAlbum },
    },
  )
}
