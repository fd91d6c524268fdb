import { observableRef } from 'mobx'
import { minuteMs } from '../base/chinaTime'
import type { Gcj02 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { runningPhoneTime } from '../common/minuteClock'
import { isRough, type LocationFix } from './locationFix'
import { firstKnownLocation } from './storedLocation'

/** Milliseconds for which a measured place counts as the present one. */
const staysPresent = 3 * minuteMs

/** The user's position, the same for all screens. Only files of this folder publish it. */
class CurrentLocation {
  private published?: LocationFix
  /** When the phone has last measured that the user is there. No page is drawn again for that alone. */
  private seenAt = 0

  constructor() {
    makeModel<this, 'published' | 'seenAt'>(this, {
      published: observableRef,
      seenAt: false,
      measuredAt: false,
    })
  }

  /** From the last run until something newer is known. */
  get fix(): LocationFix | undefined {
    return this.published ?? firstKnownLocation()
  }

  get position(): Gcj02 | undefined {
    return this.fix?.gcj02
  }

  /** Where the user is now; missing while that is known only roughly, or the phone has said nothing for some minutes. */
  get exactPosition(): Gcj02 | undefined {
    return this.exactWithin(staysPresent, runningPhoneTime())?.gcj02
  }

  /** For what is kept of the place: only if it was measured in the last so many milliseconds. */
  exactWithin(milliseconds: number, now = Date.now()): LocationFix | undefined {
    const { fix } = this
    const age = now - this.measuredAt
    const isKnown = fix && !isRough(fix) && age >= 0 && age <= milliseconds
    return isKnown ? { ...fix, timestamp: this.measuredAt } : undefined
  }

  /** By the phone's clock, in milliseconds. */
  get measuredAt(): number {
    return this.published ? this.seenAt : (this.fix?.timestamp ?? 0)
  }

  publish(fix: LocationFix) {
    this.published = fix
    this.seenAt = fix.timestamp ?? Date.now()
  }

  /** The phone has measured the same place again, about as well as before. */
  confirm({ timestamp = Date.now() }: LocationFix) {
    const wasPresent = this.exactPosition !== undefined
    this.seenAt = timestamp
    if (!wasPresent && this.fix) this.publish({ ...this.fix, timestamp })
  }
}

export const currentLocation = new CurrentLocation()
