import { observableRef } from 'mobx'
import type { Gcj02 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { isRough, type LocationFix } from './locationFix'
import { firstKnownLocation } from './storedLocation'

/** The user's position, the same for all screens. Only files of this folder publish it. */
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

  /** Missing also when the position is rough or old. */
  get exactPosition(): Gcj02 | undefined {
    return this.fix && isRough(this.fix) ? undefined : this.position
  }

  publish(fix: LocationFix) {
    this.published = fix
  }

  /** For a position after which nothing was measured for a while. */
  growOld() {
    if (this.fix) this.publish({ ...this.fix, isOld: true })
  }
}

export const currentLocation = new CurrentLocation()
