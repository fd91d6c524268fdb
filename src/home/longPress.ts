import { observableRef, runInAction } from 'mobx'
import { convertCoordinates, type Gcj02, type Position } from '../common/coordinates'
import { haversineMeters } from '../common/distance'
import { makeModel } from '../common/model'
import { currentLocation } from '../location/currentLocation'
import { type ReverseGeocodeResult, readAddressAnswer, resolvePointAddress } from '../location/placeNames'
import type { MapRenderer } from '../map/MapRenderer'
import type { PageLife } from '../navigation/PageLife'
import { tick } from '../platform/haptics'

/** The pin has fallen and the eye has seen where. */
const fallTime = 800
/** A place without a name is better than a sheet that does not come. */
const patience = 3000

export interface PressedPlace {
  /** As pressed, in the system of the base map. */
  mapPosition: Position
  position: Gcj02
  address: ReverseGeocodeResult
  /** Metres from the user; missing when nobody knows where that is. */
  distance?: number
}

/** A pin where the finger was, and what can be done there. */
export class LongPress {
  pin?: Position
  place?: PressedPlace
  /** Lets the map go back to where it stood before the sheet. */
  private lower = () => {}

  constructor(
    private readonly life: PageLife,
    private readonly map: Pick<MapRenderer, 'keepAboveSheet'>,
  ) {
    makeModel<this, 'life' | 'map' | 'lower'>(this, {
      lower: false,
      pin: observableRef,
      place: observableRef,
      life: false,
      map: false,
    })
  }

  async press(mapPosition: Position) {
    tick()
    this.place = undefined
    this.pin = mapPosition
    const position = convertCoordinates(mapPosition, 'gcj02')
    const [address] = await Promise.all([this.addressOf(position), this.pause(fallTime)])
    // Meanwhile the pin may have been taken away, or another one set.
    if (this.pin !== mapPosition || !this.life.open) return
    const user = currentLocation.position
    const distance = user && haversineMeters(user, position)
    runInAction(() => {
      this.place = { mapPosition, position, address, distance }
    })
    this.lower()
    this.lower = this.map.keepAboveSheet(mapPosition)
  }

  clear() {
    this.pin = undefined
    this.place = undefined
    this.lower()
    this.lower = () => {}
  }

  private addressOf(position: Gcj02): Promise<ReverseGeocodeResult> {
    const nameless = this.pause(patience).then(() => readAddressAnswer({}))
    return Promise.race([resolvePointAddress(position, this.life.signal), nameless])
  }

  private pause(milliseconds: number) {
    return new Promise<void>(resolve => this.life.after(milliseconds, resolve))
  }
}
