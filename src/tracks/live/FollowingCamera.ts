import { reaction } from 'mobx'
import { makeModel } from '../../base/model'
import { currentLocation } from '../../location/currentLocation'
import { headingDelta } from '../../location/heading'
import { MyLocation } from '../../location/onMap/MyLocation'
import type { HomeMap } from '../../map/mapOverlay'
import { haversineMeters } from '../../shared/distance'
import { recording } from '../recording/recording'

const nearEnough = 16.8
/** Milliseconds after which the camera comes back to a user who has looked around. */
const returnsAfter = 10_000
/** Metres and degrees; what is less cannot be seen. */
const leastMove = 0.2
const leastTurn = 0.8

/** Keeps the map over the user, and turned to where the phone faces, while a track is being recorded. */
export class FollowingCamera {
  /** The user looks around, and the camera waits. */
  wandering = false
  private comeBack?: ReturnType<typeof setTimeout>

  constructor(private readonly home: HomeMap) {
    const { life, map } = home
    makeModel<this, 'home' | 'comeBack'>(this, { home: false, comeBack: false })
    const stops = [
      reaction(
        () => this.active && !map.showsPlace && [currentLocation.position, home.overlay(MyLocation).heading],
        active => active && this.follow(),
        { delay: 120 },
      ),
      reaction(() => this.active, this.change),
      reaction(
        () => recording.session === undefined,
        ended => ended && this.faceNorth(),
      ),
      reaction(() => map.moving === 'user', this.letWander),
    ]
    life.onEnd(() => {
      for (const stop of stops) stop()
      clearTimeout(this.comeBack)
    })
  }

  /** The map's engine must run, else the start of the map would undo the move. */
  private get active(): boolean {
    const { mode, map } = this.home
    return map.running && mode === 'recording' && recording.session?.status === 'recording'
  }

  /** A pause leaves the map to the user, wherever he has moved it. */
  private change(active: boolean) {
    clearTimeout(this.comeBack)
    this.home.map.letSignsFade(!active)
    this.wandering = false
    if (active) this.returnToUser()
  }

  /** No finger can turn the map, so it goes back by itself. */
  private faceNorth() {
    const { map } = this.home
    if (map.running) map.flyTo(map.camera.center)
  }

  private letWander(moving: boolean) {
    if (!this.active) return
    this.wandering = true
    clearTimeout(this.comeBack)
    if (!moving) this.comeBack = setTimeout(this.returnToUser, returnsAfter)
  }

  lookAway() {
    this.letWander(false)
  }

  returnToUser() {
    clearTimeout(this.comeBack)
    this.wandering = false
    this.follow(nearEnough)
  }

  private follow(leastZoom = 0) {
    const { fix } = currentLocation
    const { map } = this.home
    if (this.wandering || map.showsPlace || !fix || fix.isIpLocation || !recording.session) return
    const heading =
      recording.session.status === 'recording' ? this.home.overlay(MyLocation).heading : undefined
    const { center, zoom, bearing } = map.camera
    const turn = Math.abs(headingDelta(bearing, heading ?? bearing))
    if (zoom >= leastZoom && turn < leastTurn && haversineMeters(fix.gcj02, center) < leastMove) return
    // A map that glides from one position to the next is drawn all the time, and empties the battery.
    map.flyTo(fix.gcj02, {
      zoom: zoom < leastZoom ? leastZoom : undefined,
      bearing: heading ?? bearing,
      duration: 0,
    })
  }
}
