import { observableRef } from 'mobx'
import { convertCoordinates, type Gcj02, type Position } from '../base/coordinates'
import { makeModel } from '../base/model'
import type { PageLife } from '../common/PageLife'
import { addressAt } from '../location/placeAddress'
import { type ReverseGeocodeResult, readAddressAnswer } from '../location/placeNames'
import { tick } from '../platform/haptics'

/** Milliseconds until the sheet opens: the pin has landed, and the user has seen where. */
const fallTime = 800

/** What is known of the place beforehand; of a point that the user has pressed, nothing. */
export interface FoundPlace {
  name?: string
  /** "沙滩" */
  kind?: string
  /** The map just stood there. */
  isMapMiddle?: boolean
  /** Takes the user's own place in its stead. */
  markUser?: () => void
  /** Metres, by which the user's own place may be wrong. */
  doubt?: number
}

export interface PressedPlace extends FoundPlace {
  /** As pressed, in the system of the base map. */
  mapPosition: Position
  position: Gcj02
}

/** The pin at a pressed point of the map, and what its sheet tells. */
export class LongPress {
  pin?: Position
  place?: PressedPlace
  /** Missing until the server has answered; the sheet opens without it. */
  address?: ReverseGeocodeResult

  constructor(private readonly life: PageLife) {
    makeModel(this, { pin: observableRef, place: observableRef, address: observableRef })
  }

  press(place: Position, found: FoundPlace = {}) {
    tick()
    this.clear()
    // A new object tells this press from an earlier one at the same place.
    const mapPosition = { ...place }
    this.pin = mapPosition
    const position = convertCoordinates(mapPosition, 'gcj02')
    void addressAt(position).then(address => this.learn(mapPosition, address ?? readAddressAnswer({})))
    this.life.after(fallTime, () => this.show({ ...found, mapPosition, position }))
  }

  clear() {
    this.pin = undefined
    this.place = undefined
    this.address = undefined
  }

  /** Meanwhile the pin may have been taken away, or another one set. */
  private learn(pin: Position, address: ReverseGeocodeResult) {
    if (this.pin === pin) this.address = address
  }

  private show(place: PressedPlace) {
    if (this.pin !== place.mapPosition) return
    this.place = place
  }
}
