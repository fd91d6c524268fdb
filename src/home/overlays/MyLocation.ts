import type { Feature } from 'geojson'
import { makeAutoObservable } from 'mobx'
import { convertCoordinates } from '../../common/coordinates'
import { currentLocation } from '../../location/currentLocation'
import { locateWithPlaceNames } from '../../location/startPosition'
import type { MapRenderer } from '../../map/MapRenderer'
import type { MapOverlay } from '../../map/mapOverlay'
import locationIcon from './myLocation.svg'

/** The user's own place, with the direction that the phone faces. */
export class MyLocation implements MapOverlay {
  /** Degrees clockwise from north. */
  heading = 0

  constructor(private readonly map: MapRenderer) {
    makeAutoObservable<this, 'map'>(this, { map: false, picture: false })
    map.draw('location-source', 'gcj02', () => this.features)
  }

  get layers() {
    return this.features.length > 0 ? (['location-marker'] as const) : []
  }

  /** Whether the camera stands there, to about a hundred metres. */
  get centered(): boolean {
    const { position } = currentLocation
    const center = convertCoordinates(this.map.camera.center, 'gcj02')
    return position !== undefined && roughly(position.lat, center.lat) && roughly(position.lng, center.lng)
  }

  /** Measures anew, tells the user when that fails, and flies there. */
  async locate() {
    const fix = await locateWithPlaceNames({ showToast: true, shortTimeout: false })
    if (fix) this.map.flyTo(fix.gcj02, { zoom: 15 })
  }

  picture(name: string) {
    return name === 'location_icon' ? locationIcon : undefined
  }

  /** A rough position by the network's address is no place to put a marker on. */
  private get features(): Feature[] {
    const { fix } = currentLocation
    if (!fix || fix.isIpLocation) return []
    const { lat, lng } = fix.gcj02
    const properties = { bearing: this.heading, accuracy: fix.accuracy ?? 0 }
    return [{ type: 'Feature', properties, geometry: { type: 'Point', coordinates: [lng, lat] } }]
  }
}

const roughly = (a: number, b: number) => a.toFixed(3) === b.toFixed(3)
