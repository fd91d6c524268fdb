import { observableRef, observableStruct, reaction } from 'mobx'
import type { Gcj02, Position } from '../base/coordinates'
import { makeModel } from '../base/model'
import type { PageLife } from '../common/PageLife'
import { designUnits } from '../common/theme/scale'
import type { MapSource } from '../shared/mapSource'
import { baseMaps, type MapKind } from './BaseMaps'
import {
  type EmbeddedMapIconStyle,
  type EmbeddedMapMarker,
  type EmbeddedMapPolygon,
  markerFeatures,
  polygonFeatures,
  positionsOf,
  positionsOfMarkers,
} from './embeddedMapContent'
import { embeddedMapLayers } from './embeddedMapLayers'
import { MapRenderer } from './MapRenderer'
import marker from './marker.svg'
import { myLocationFeature, myLocationLayers, myLocationPicture } from './myLocationFeature'
import { usualCenter } from './usualCenter'

export interface EmbeddedMapContent {
  kind: MapKind
  markers?: readonly EmbeddedMapMarker[]
  polygons?: readonly EmbeddedMapPolygon[]
  iconStyle?: EmbeddedMapIconStyle
  /** Brings all markers into view; areas and lines always are. */
  fitToMarkers?: boolean
}

const layers = [...embeddedMapLayers, ...myLocationLayers]
/** Pixels around the shapes; the source notice needs more of them at the lower edge. */
const aroundShapes = () => ({ top: 20, left: 20, right: 20, bottom: designUnits(38) })

const usualIcon: EmbeddedMapIconStyle = { iconPath: marker, iconAnchor: 'bottom' }

/** The small map that pages embed: a base map and what the page puts on it. */
export class EmbeddedMap {
  readonly map: MapRenderer
  content: EmbeddedMapContent
  private myPosition?: Gcj02

  constructor(life: PageLife, content: EmbeddedMapContent, start: { center?: Position; zoom: number }) {
    this.content = content
    this.map = new MapRenderer(
      life,
      {
        tiles: () => baseMaps.tilesOfKind(this.content.kind),
        layers: () => layers,
        picture: name => myLocationPicture(name) ?? name,
      },
      { center: start.center ?? usualCenter, zoom: start.zoom },
    )
    makeModel<this, 'myPosition'>(this, {
      // A page hands in equal content with every rendering; only real changes count.
      content: observableStruct,
      myPosition: observableRef,
      map: false,
    })
    this.map.draw('polygons-source', 'wgs84', () => polygonFeatures(this.content.polygons ?? []))
    this.map.draw('markers-source', 'gcj02', () =>
      markerFeatures(this.content.markers ?? [], { ...usualIcon, ...this.content.iconStyle }),
    )
    this.map.draw('location-source', 'gcj02', () =>
      this.myPosition ? [myLocationFeature(this.myPosition)] : [],
    )
    life.onEnd(
      reaction(
        () => [this.content, this.map.running],
        () => this.showAll(),
      ),
    )
  }

  /** The base map, for its notice. */
  get source(): MapSource | undefined {
    return baseMaps.tilesOfKind(this.content.kind).base
  }

  /** Replaces what the page shows; equal content changes nothing. */
  show(content: EmbeddedMapContent) {
    this.content = content
  }

  /** Shows where the user is, and goes there. */
  goToUser(position: Gcj02, zoom: number) {
    this.myPosition = position
    this.map.flyTo(position, { zoom, duration: 2000 })
  }

  private showAll() {
    const { polygons = [], markers = [], fitToMarkers } = this.content
    const shapes = positionsOf(polygons)
    if (shapes.length > 0) this.map.fit(shapes, { inset: aroundShapes() })
    else if (fitToMarkers) this.map.fit(positionsOfMarkers(markers), { inset: 50, maxZoom: 16 })
  }
}
