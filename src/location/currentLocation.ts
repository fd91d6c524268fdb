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

  /** Missing also while the user's place is only roughly known. */
  get exactPosition(): Gcj02 | undefined {
    return this.fix && isRough(this.fix) ? undefined : this.position
  }

  publish(fix: LocationFix) {
    this.published = fix
  }
}

export const currentLocation = new CurrentLocation()
