/*
 * Keeps the rivers and lakes of the region in view, draws them as shapes and markers, and answers
 * taps on them. A refresh asks for both kinds side by side and puts the answers into two separate
 * stores, from which the four map sources are drawn. The layers getter is the gate for the rest:
 * with nobody signed in or no water layer switched on, nothing is asked for and the other getters
 * say no. A tap selects the water, moves the map and opens its page.
 */
import { convertCoordinates, type Position } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { text } from '../../base/readers'
import { catchChanges } from '../../caught/catchChanges'
import { currentLocation } from '../../location/currentLocation'
import { dataLayers } from '../../map/dataLayers/DataLayers'
import { lakesLayer, riversLayer, watersLayer } from '../../map/dataLayers/layerCategory'
import type { MapRenderer } from '../../map/MapRenderer'
import type { MapLayer } from '../../map/mapLayer'
import type { HomeMap, MapOverlay, MapSelection } from '../../map/mapOverlay'
import type { MapHit, MapRegion } from '../../map/mapReports'
import { reportRetentionEvent } from '../../net/usageLog'
import { tick } from '../../platform/haptics'
import { placeKind } from '../../shared/placeKind'
import { session } from '../../store/session'
import { openPlacePage } from '../openPlace'
import { fetchWaters, findKnownWaters, type GeomClass, isNearWater } from './api'
import { PlacesInView } from './PlacesInView'
import { pointIcon } from './pointIcons'
import { type WaterFeature, waterMarker, waterShape } from './waterFeature'
import { waterLayers } from './waterLayers'

const kind = 'water'

/** Rivers and lakes in view, for who is signed in. */
export class WaterOverlay implements MapOverlay {
  /**
   * The names of these two fields are the values of GeomClass: refresh and tapped reach them as
   * this[geomClass], so they must be renamed together.
   */
  private readonly line = new PlacesInView<WaterFeature>(region => findKnownWaters('line', region))
  private readonly area = new PlacesInView<WaterFeature>(region => findKnownWaters('area', region))
  /**
   * The last answer about the middle of the map. It stays as it was when a later request fails or
   * is aborted.
   */
  private waterAtCenter = false

  private readonly map: MapRenderer
  private readonly selection: MapSelection

  constructor({ map, selection }: HomeMap) {
    this.map = map
    this.selection = selection
    makeModel<this, 'map'>(this, { map: false, picture: false })
    // Shapes and markers share this check, so both parts of a selected water stand out together.
    const isSelected = ({ id }: WaterFeature) => selection.includes(kind, id)
    const shapes = (waters: readonly WaterFeature[]) =>
      waters.flatMap(water => waterShape(water, isSelected(water)))
    const markers = (waters: readonly WaterFeature[]) =>
      waters.flatMap(water => waterMarker(water, isSelected(water)))
    map.draw('water-lines-source', 'wgs84', () => shapes(this.line.all))
    map.draw('water-areas-source', 'wgs84', () => shapes(this.area.all))
    map.draw('water-line-markers-source', 'wgs84', () => markers(this.line.all))
    map.draw('water-area-markers-source', 'wgs84', () => markers(this.area.all))
  }

  get layers(): MapLayer[] {
    if (!session.signedIn) return []
    // The switch for all waters turns on both kinds, whatever their own switches say.
    const isShown = (kind: number) => dataLayers.isOn(watersLayer) || dataLayers.isOn(kind)
    const [rivers, lakes] = [isShown(riversLayer), isShown(lakesLayer)]
    // Sources of rivers begin with 'water-line', as in 'water-lines-source' and
    // 'water-line-markers-source'; one that begins otherwise follows the switch for lakes.
    return waterLayers.filter(({ source }) => (source.startsWith('water-line') ? rivers : lakes))
  }

  get basis(): string {
    // Does not tell rivers from lakes: refresh asks for both as soon as one is shown, so switching
    // on the second needs no other text.
    return this.layers.length > 0 ? `shown ${catchChanges.count}` : ''
  }

  readonly picture = pointIcon

  get atWater(): boolean {
    return this.layers.length > 0 && this.waterAtCenter
  }

  get lacksPlaces(): boolean {
    return this.layers.length > 0 && (this.line.areMissing || this.area.areMissing)
  }

  /** Rivers and lakes are two requests: if one fails, what it had shown before stays. */
  async refresh(region: MapRegion, signal: AbortSignal) {
    if (this.layers.length === 0) return
    // Runs beside the waters: refresh neither waits for it nor fails with it.
    void this.lookAround(signal).catch(() => {})
    const kinds: GeomClass[] = ['line', 'area']
    // Waits for both to end; Promise.all would reject at the first failure while the other request
    // was still under way.
    const answers = await Promise.allSettled(
      kinds.map(geomClass => this[geomClass].refresh(region, fetchWaters(geomClass, region, signal), signal)),
    )
    // If both fail, only the reason of the rivers is thrown, as they come first in kinds.
    const failed = answers.find(answer => answer.status === 'rejected')
    if (failed) throw failed.reason
  }

  tapped({ layer, properties, position }: MapHit): boolean {
    // The layer name decides the store: 'water-line-markers-far' leads to the rivers,
    // 'water-areas-layer' to the lakes.
    const geomClass = layer.startsWith('water-line') ? 'line' : 'area'
    const water = this[geomClass].all.find(({ id }) => id === text(properties.id))
    if (!water) return false
    const label =
      dataLayers.nameOf(geomClass === 'line' ? riversLayer : lakesLayer) ??
      (geomClass === 'line' ? '河流' : '水域')
    reportRetentionEvent(
      'map_rendered_water_click',
      `地图要素点击:水域|分类=${label}|layer=${layer}|id=${water.id}`,
    )
    tick()
    this.selection.select(kind, water.id)
    // What holds where the finger was may not hold in the middle, hundreds of kilometres away.
    this.map.flyTo(position)
    void this.open(water, position, layer)
    return true
  }

  private async open({ id, name, address }: WaterFeature, place: Position, layer: string) {
    await openPlacePage({
      id,
      placeType: placeKind.water,
      name: name || '水域详情',
      position: convertCoordinates(place, 'gcj02'),
      userPosition: currentLocation.exactPosition,
      address,
      source: `water:${layer}`,
    })
  }

  private async lookAround(signal: AbortSignal) {
    const near = await isNearWater(this.map.camera.center, signal)
    // After an abort the answer belongs to a region that is no longer asked about.
    if (!signal.aborted) this.learn(near)
  }

  private learn(near: boolean) {
    this.waterAtCenter = near
  }
}
