import { observableRef, reaction } from 'mobx'
import { type Box, boxContains, convertBox, type Position } from '../base/coordinates'
import { makeModel } from '../base/model'
import type { PageLife } from '../common/PageLife'
import type { MapRenderer } from './MapRenderer'
import type { MapRegion } from './mapReports'

/** The region of the view and some more around it, so that few moves of the map draw anything anew. */
export class Surroundings {
  /** Where the camera came to rest. */
  zoom = 0
  private box?: Box<'wgs84'>

  constructor(map: MapRenderer, life: PageLife) {
    makeModel<this, 'box'>(this, { box: observableRef })
    life.onEnd(
      reaction(
        () => map.region,
        region => region && this.follow(region),
        { fireImmediately: true },
      ),
    )
  }

  include(position: Position): boolean {
    return this.box !== undefined && boxContains(this.box, position)
  }

  /** Whether a box lies in it, at least in part. */
  meet({ west, south, east, north }: Omit<Box, 'system'>): boolean {
    const { box } = this
    if (!box || north < box.south || south > box.north) return false
    const fromWest = west <= box.east
    const fromEast = east >= box.west
    return box.west <= box.east ? fromWest && fromEast : fromWest || fromEast
  }

  private follow({ box, zoom }: MapRegion) {
    this.zoom = zoom
    const view = convertBox(box, 'wgs84')
    if (!cornersOf(view).every(corner => this.include(corner))) this.box = widened(view)
  }
}

const cornersOf = ({ west, east, south, north, system }: Box) =>
  [south, north].flatMap(lat => [west, east].map(lng => ({ lat, lng, system })))

/** By half a view on each side. */
function widened(box: Box<'wgs84'>): Box<'wgs84'> {
  const { west, east, south, north } = box
  const width = (east - west + 360) % 360
  const height = north - south
  const around =
    width > 170 ? { west: -180, east: 180 } : { west: turn(west - width / 2), east: turn(east + width / 2) }
  return { ...box, ...around, south: south - height / 2, north: north + height / 2 }
}

const turn = (lng: number) => (lng < -180 ? lng + 360 : lng > 180 ? lng - 360 : lng)
