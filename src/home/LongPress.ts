import { observableRef } from 'mobx'
import { convertCoordinates, type Gcj02, type Position } from '../base/coordinates'
import { makeModel } from '../base/model'
import { haversineMeters } from '../common/distance'
import type { PageLife } from '../common/PageLife'
import { currentLocation } from '../location/currentLocation'
import { addressAt } from '../location/placeAddress'
import { type ReverseGeocodeResult, readAddressAnswer } from '../location/placeNames'
import type { MapRenderer } from '../map/MapRenderer'
import { tick } from '../platform/haptics'

/** The pin has fallen and the eye has seen where. */
const fallTime = 800

export interface PressedPlace {
  /** Of a place that was found by it; a finger presses where nothing has one. */
  name?: string
  /** As pressed, in the system of the base map. */
  mapPosition: Position
  position: Gcj02
  /** Metres from the user; missing when nobody knows exactly where that is. */
  distance?: number
}

/** A pin where the finger was, and what can be done there. */
export class LongPress {
  pin?: Position
  place?: PressedPlace
  /** Comes when the server has found it out; nobody waits for it. */
  address?: ReverseGeocodeResult
  /** Lets the map go back to where it stood before the sheet. */
  private lower = () => {}

  constructor(
    private readonly life: PageLife,
    private readonly map: Pick<MapRenderer, 'keepAboveSheet'>,
  ) {
    makeModel<this, 'map' | 'lower'>(this, {
      lower: false,
      pin: observableRef,
      place: observableRef,
      address: observableRef,
      map: false,
    })
  }

  press(place: Position, name?: string) {
    tick()
    this.clear()
    // A second press on the same place is another one, whose sheet comes once.
    const mapPosition = { ...place }
    this.pin = mapPosition
    const position = convertCoordinates(mapPosition, 'gcj02')
    void addressAt(position).then(address => this.learn(mapPosition, address ?? readAddressAnswer({})))
    this.life.after(fallTime, () => this.show({ name, mapPosition, position }))
  }

  clear() {
    this.pin = undefined
    this.place = undefined
    this.address = undefined
    this.lower()
    this.lower = () => {}
  }

  /** Meanwhile the pin may have been taken away, or another one set. */
  private learn(pin: Position, address: ReverseGeocodeResult) {
    if (this.pin === pin) this.address = address
  }

  private show(place: PressedPlace) {
    if (this.pin !== place.mapPosition) return
    const user = currentLocation.exactPosition
    this.place = { ...place, distance: user && haversineMeters(user, place.position) }
    this.lower = this.map.keepAboveSheet(place.mapPosition)
  }
}
