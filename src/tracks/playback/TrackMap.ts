import type { PaddingOptions } from 'maplibre-gl'
import { reaction } from 'mobx'
import { type Wgs84, wgs84 } from '../../base/coordinates'
import { clamp } from '../../base/numbers'
import type { PageLife } from '../../common/PageLife'
import { baseMaps } from '../../map/BaseMaps'
import { MapRenderer } from '../../map/MapRenderer'
import type { MapSource } from '../../shared/mapSource'
import { despikePoints } from './playbackData'
import { trackMapLayers } from './trackMapLayers'

/** A satellite map that always shows the whole of a track. */
export class TrackMap {
  readonly map: MapRenderer
  private readonly corners: readonly [Wgs84, Wgs84]

  /**
   * @param inset the pixels between the track and the map's edges
   * @param lines what is drawn between the places
   */
  constructor(
    life: PageLife,
    private readonly inset: number | PaddingOptions,
    places: readonly Wgs84[],
    lines: readonly (readonly Wgs84[])[],
  ) {
    this.corners = cornersOf(despikePoints(places))
    const [{ lat: south, lng: west }, { lat: north, lng: east }] = this.corners
    this.map = new MapRenderer(
      life,
      { tiles: () => baseMaps.tilesOfKind('satellite'), layers: () => trackMapLayers },
      { center: wgs84((south + north) / 2, (west + east) / 2), zoom: zoomFor(north - south, east - west) },
    )
    this.map.draw('track-line-source', 'wgs84', () => lines.map(lineFeature))
    const follow = reaction(
      () => this.map.engine,
      engine => {
        engine?.on('resize', this.showAll)
        this.showAll()
      },
    )
    life.onEnd(follow)
  }

  /** The base map, for its notice. */
  get source(): MapSource | undefined {
    return baseMaps.tilesOfKind('satellite').base
  }

  private showAll = () => {
    const sharpest = this.source?.zoomMax ?? 18
    this.map.fit(this.corners, { inset: this.inset, maxZoom: sharpest - 0.2, duration: 300 })
  }
}

/** Near enough for the first tiles to be the right ones; degrees. */
const zoomFor = (height: number, width: number) =>
  clamp(Math.log2(190 / Math.max(height, width, 0.0001)), 3, 17)

const lineFeature = (line: readonly Wgs84[]) =>
  ({
    type: 'Feature',
    properties: {},
    geometry: { type: 'LineString', coordinates: line.map(({ lng, lat }) => [lng, lat]) },
  }) as const

/** South-west and north-east. */
function cornersOf(points: readonly Wgs84[]): [Wgs84, Wgs84] {
  const start = { south: 90, west: 180, north: -90, east: -180 }
  const { south, west, north, east } = points.reduce(
    (box, { lat, lng }) => ({
      south: Math.min(box.south, lat),
      west: Math.min(box.west, lng),
      north: Math.max(box.north, lat),
      east: Math.max(box.east, lng),
    }),
    start,
  )
  return [wgs84(south, west), wgs84(north, east)]
}
