import { observableRef } from 'mobx'
import type { Gcj02 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { isRough, type LocationFix } from './locationFix'
import { firstKnownLocation } from './storedLocation'

/** The one position that all screens share. Only the steps of locating write it. */
class CurrentLocation {
  private published?: LocationFix

  constructor() {
    makeModel<this, 'published'>(this, { published: observableRef })
  }

  /** From the last run until something newer is known. */
  get fix(): LocationFix | undefined {
    return this.published ?? firstKnownLocation()
  }

  get position(): Gcj02 | undefined {
    return this.fix?.gcj02
  }

  /** Missing also while nobody knows exactly where the user is now. */
  get exactPosition(): Gcj02 | undefined {
    return this.fix && isRough(this.fix) ? undefined : this.position
  }

  publish(fix: LocationFix) {
    this.published = fix
  }

  /** After a time without measurements. */
  growOld() {
    if (this.fix) this.publish({ ...this.fix, isOld: true })
  }
}

export const currentLocation = new CurrentLocation()
