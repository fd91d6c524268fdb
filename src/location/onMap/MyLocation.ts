import type { Feature } from 'geojson'
import { hourMs } from '../../base/chinaTime'
import { convertCoordinates } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { showToast } from '../../common/popups/toast'
import type { MapRenderer } from '../../map/MapRenderer'
import type { MapLayer } from '../../map/mapLayer'
import type { HomeMap, MapOverlay } from '../../map/mapOverlay'
import {
  accuracyFeature,
  lastLocationFeature,
  myLocationFeature,
  myLocationLayers,
  myLocationPicture,
} from '../../map/myLocationFeature'
import { currentLocation } from '../currentLocation'
import { doubtOf, isRough, type LocationFix } from '../locationFix'
import { locateOnWish } from '../startPosition'
import { followUser } from './followUser'

/** Milliseconds. */
const justNow = 10_000

/** The user's own place, with the direction that the phone faces. */
export class MyLocation implements MapOverlay {
  /** Degrees clockwise from north; missing on a phone without a compass. */
  heading?: number = undefined

  readonly picture = myLocationPicture
  readonly locating = new OneAtATime()
  private readonly map: MapRenderer

  constructor({ life, map }: HomeMap) {
    this.map = map
    makeModel<this, 'map'>(this, { map: false, picture: false })
    followUser(life, heading => this.turn(heading))
    map.draw('location-source', 'gcj02', () => this.features)
  }

  get layers(): MapLayer[] {
    return this.features.length > 0 ? myLocationLayers : []
  }

  /** Whether the camera stands there, to about a hundred metres. */
  get centered(): boolean {
    const { exactPosition: user } = currentLocation
    if (!user) return false
    const center = convertCoordinates(this.map.camera.center, 'gcj02')
    return roughly(user.lat, center.lat) && roughly(user.lng, center.lng)
  }

  /** Whether it lies in the very middle of the map, where a cross would hide it. */
  get inMiddle(): boolean {
    const { exactPosition: user } = currentLocation
    return user !== undefined && this.map.pixelsFromMiddle(user) < 12
  }

  /** Measures anew, and flies there. */
  locate() {
    return this.locating.run(async () => {
      const fix = await locateOnWish('只能显示大致位置')
      if (fix) this.map.flyTo(fix.gcj02, { zoom: isRough(fix) ? 12 : 15 })
    })
  }

  /** For what is kept of the place: as the phone has told it in the last seconds, or tells it now. */
  async find(): Promise<LocationFix | undefined> {
    const known = currentLocation.exactWithin(justNow)
    if (known) return known
    showToast('正在定位，请稍候')
    const fix = await this.locating.run(() => locateOnWish())
    return fix && !isRough(fix) ? fix : undefined
  }

  private turn(heading: number) {
    this.heading = heading
  }

  private get features(): Feature[] {
    const { exactPosition: user, fix } = currentLocation
    if (!user || !fix) {
      const before = currentLocation.exactWithin(hourMs)
      return before ? [lastLocationFeature(before.gcj02)] : []
    }
    const facing = this.heading === undefined ? undefined : this.heading - this.mapBearing
    const doubt = doubtOf(fix)
    return [...(doubt ? [accuracyFeature(user, doubt)] : []), myLocationFeature(user, facing)]
  }

  /** The map turns with the user who records a track. */
  private get mapBearing(): number {
    return this.map.camera.bearing
  }
}

const roughly = (a: number, b: number) => a.toFixed(3) === b.toFixed(3)
