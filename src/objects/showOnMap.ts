/*
 * Goes to the home map with an object's id, looks the object up there, makes it the chosen one and
 * moves the camera: it flies to a marker's centre and fits the bounding box of anything else.
 */
import { wgs84 } from '../base/coordinates'
import { showToast } from '../common/popups/toast'
import { homeMap } from '../map/homeMap'
import { chooseObject } from './chosenObject'
import { mapObjects } from './mapObjectStore'
import { objectName } from './objectNames'

/**
 * A lower bound for the zoom: from 12 the camera goes to 15, from 17 it stays at 17.
 */
const nearEnough = 15

/** Leads to the home map, which frames the object; chosen, it is drawn even if it is hidden. */
export const showObjectOnMap = (id: string) =>
  homeMap.go(home => {
    const object = mapObjects.findLive(id)
    if (!object) return showToast('目标对象不存在或已删除')
    const { objectType, centroidLat, centroidLon, bboxMinLat, bboxMinLon, bboxMaxLat, bboxMaxLon } = object
    chooseObject(home, object)
    if (objectType === 'marker')
      home.map.flyTo(wgs84(centroidLat, centroidLon), { zoom: Math.max(home.map.camera.zoom, nearEnough) })
    else
      home.map.fit([wgs84(bboxMinLat, bboxMinLon), wgs84(bboxMaxLat, bboxMaxLon)], { inset: 60, maxZoom: 18 })
    home.work?.lookAway?.()
    showToast(`已定位到${objectName(object)}`)
  })
