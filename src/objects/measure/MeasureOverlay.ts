/*
 * Draws the saved measurements on the home map and remembers which one has its sheet open. Objects
 * from the shared store pass the filter in drawn, and savedFeatures turns those that remain into
 * map features. A tap finds its object through the feature's measure_id and keeps the id alone, so
 * the sheet loses its object once the store no longer finds it live. Editing goes to the running
 * MeasureController, and the object it holds is left out here so that it isn't drawn twice.
 */
import { compareShallow, computed, observableRef } from 'mobx'
import type { Position } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { text } from '../../base/readers'
import type { HomeMap, MapOverlay } from '../../map/mapOverlay'
import type { MapHit } from '../../map/mapReports'
import { Surroundings } from '../../map/Surroundings'
import { tick } from '../../platform/haptics'
import { logError } from '../../platform/log'
import { chosenObject, letGoOf } from '../chosenObject'
import { migrateLegacyMeasurements } from '../legacyMeasurements'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { MeasureController } from './MeasureController'
import { hideMeasurement } from './measureActions'
import { savedLayers } from './measureLayers'
import { measurementOf } from './measureRecord'
import { savedFeatures } from './savedFeatures'

/** The distances and areas that the user has saved. */
export class MeasureOverlay implements MapOverlay {
  /** The id of the measurement whose sheet is open. */
  private openId?: string
  private readonly around: Surroundings
  /** Where the user has tapped it. */
  tappedAt?: Position

  constructor(private readonly home: HomeMap) {
    this.around = new Surroundings(home.map, home.life)
    makeModel<this, 'home' | 'around' | 'drawn'>(this, {
      home: false,
      around: false,
      layers: false,
      tappedAt: observableRef,
      drawn: computed({ equals: compareShallow }),
    })
    home.map.draw('measure-records-source', 'wgs84', () =>
      this.drawn.flatMap(object => savedFeatures(object, this.level)),
    )
    migrateLegacyMeasurements().catch(error => logError('旧测量记录无法接收', error))
  }

  readonly layers = savedLayers

  /** Measurements are drawn anew only when the zoom reaches another whole number. */
  private get level(): number {
    return Math.floor(this.around.zoom)
  }

  /**
   * The filter reads the exact zoom, so it runs again during a zoom. With compareShallow, a list
   * of the same objects in the same order counts as unchanged, and the features aren't rebuilt for
   * it.
   */
  private get drawn(): MapObject[] {
    const { around, home } = this
    const chosen = chosenObject(home)
    const edited = this.running?.edited?.id
    // The order counts: the chosen object passes before its box and style are looked at, so it
    // shows even when hidden or outside its zoom range. For the others both limits are inclusive:
    // with a maximum of 18, zoom 18 shows and 18.1 doesn't.
    return mapObjects.live.filter(object => {
      if (object.objectType === 'marker' || object.id === edited) return false
      if (object === chosen) return true
      if (!around.meet(boxOf(object))) return false
      const style = measurementOf(object)?.style
      return style?.visibleOnMap && around.zoom >= style.minDisplayZoom && around.zoom <= style.maxDisplayZoom
    })
  }

  /** Missing at first: the home map makes its overlays one after the other, and this one draws at once. */
  private get running(): MeasureController | undefined {
    return this.home.overlay(MeasureController)
  }

  /** The one whose sheet is open. */
  get opened(): MapObject | undefined {
    return this.openId === undefined ? undefined : mapObjects.findLive(this.openId)
  }

  tapped({ properties, position }: MapHit): boolean {
    const object = mapObjects.findLive(text(properties.measure_id) ?? '')
    if (!object) return false
    tick()
    this.openId = object.id
    this.tappedAt = position
    return true
  }

  close() {
    this.openId = undefined
  }

  /**
   * Letting go matters because drawn keeps the chosen object whatever its visibleOnMap says.
   */
  async hide(object: MapObject) {
    this.close()
    if (await hideMeasurement(object)) letGoOf(this.home, object)
  }

  edit(object: MapObject) {
    this.close()
    this.running?.edit(object)
  }
}

const boxOf = ({ bboxMinLon, bboxMinLat, bboxMaxLon, bboxMaxLat }: MapObject) => ({
  west: bboxMinLon,
  south: bboxMinLat,
  east: bboxMaxLon,
  north: bboxMaxLat,
})
