/*
 * Draws the user's markers on the home map and keeps track of which one is open in the sheet.
 * Stored objects are filtered by place, visibility and zoom into one source, and the chosen marker
 * goes into a second. A tap is resolved to a stored marker, which is then chosen, opened and flown
 * to. Being chosen and being open are separate states: closing the sheet ends only the second.
 */
import { compareShallow, computed } from 'mobx'
import { makeModel } from '../../base/model'
import { text } from '../../base/readers'
import { errorText } from '../../common/loading/LoadState'
import { showToast } from '../../common/popups/toast'
import type { HomeMap, MapOverlay } from '../../map/mapOverlay'
import type { MapHit } from '../../map/mapReports'
import { Surroundings } from '../../map/Surroundings'
import { reportRetentionEvent } from '../../net/usageLog'
import { tick } from '../../platform/haptics'
import { chooseObject, chosenObject, letGoOf, letGoOfHidden } from '../chosenObject'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { completeAddress } from './markerAddress'
import { markerFeature, positionOf } from './markerFeature'
import { markerLayers } from './markerLayers'
import { markerPicture } from './markerPicture'
import { markerDisplayOf } from './markerStyle'

/** The user's own markers. */
export class MarkerOverlay implements MapOverlay {
  /** The id of the marker whose sheet is open. */
  private openId?: string
  private readonly around: Surroundings

  constructor(private readonly home: HomeMap) {
    this.around = new Surroundings(home.map, home.life)
    // The shallow comparison matters while the map moves: the filter runs again, but as long as it
    // yields the same objects in the same order, the source is not redrawn.
    makeModel<this, 'home' | 'around' | 'drawn'>(this, {
      home: false,
      around: false,
      layers: false,
      picture: false,
      drawn: computed({ equals: compareShallow }),
    })
    home.map.draw('user-objects-source', 'wgs84', () => this.drawn.map(markerFeature))
    // The chosen one is drawn once more, larger. In a source of its own, it changes without all the others.
    home.map.draw('user-objects-chosen-source', 'wgs84', () =>
      this.chosen ? [markerFeature(this.chosen)] : [],
    )
    letGoOfHidden(home)
    // Else the user would think that they are gone.
    mapObjects.load().catch(error => showToast(`标记无法读取：${errorText(error)}`))
  }

  readonly layers = markerLayers
  readonly picture = markerPicture

  /**
   * Depends on the store and on the surroundings, so a change in either runs the filter again.
   * Both zoom limits are inclusive: with a range of 10 to 16 a marker is drawn at 16 but not at
   * 16.1.
   */
  private get drawn(): MapObject[] {
    const { around } = this
    return mapObjects.live.filter(object => {
      if (object.objectType !== 'marker' || !around.include(positionOf(object))) return false
      const { visibleOnMap, minDisplayZoom, maxDisplayZoom } = markerDisplayOf(object.style)
      return visibleOnMap && around.zoom >= minDisplayZoom && around.zoom <= maxDisplayZoom
    })
  }

  /**
   * Skips the filter for visibility and zoom, so a marker that is hidden or outside its zoom range
   * is still drawn while it is chosen. Chosen objects of other types are ignored.
   */
  private get chosen(): MapObject | undefined {
    const object = chosenObject(this.home)
    return object?.objectType === 'marker' ? object : undefined
  }

  /** The marker whose sheet is open. */
  get opened(): MapObject | undefined {
    // Looked up by id at each change instead of keeping the object, so the sheet follows edits and
    // gets nothing once the marker is no longer live.
    return this.openId === undefined ? undefined : mapObjects.findLive(this.openId)
  }

  tapped({ layer, properties }: MapHit): boolean {
    const marker = mapObjects.findLive(text(properties.objectId) ?? '')
    // False reports the tap as not handled; nothing has been chosen, opened or logged by then.
    if (!marker) return false
    reportRetentionEvent(
      'map_rendered_user_object_click',
      `地图要素点击:用户对象|分类=用户对象|layer=${layer}|type=${marker.objectType}|id=${marker.id}`,
    )
    tick()
    this.open(marker)
    return true
  }

  /**
   * The address is completed in the background, as it may need the network. Its failure is
   * swallowed on purpose: the sheet is useful without an address, and the next opening tries
   * again.
   */
  private open(marker: MapObject) {
    chooseObject(this.home, marker)
    this.openId = marker.id
    this.home.map.flyTo(positionOf(marker))
    void completeAddress(marker).catch(() => undefined)
  }

  /**
   * Leaves the choice alone, so the marker stays drawn in its larger form after the sheet has
   * gone. Ending that takes letGo.
   */
  close() {
    this.openId = undefined
  }

  letGo(marker: MapObject) {
    letGoOf(this.home, marker)
  }
}
