import { observableRef } from 'mobx'
import { minuteMs } from '../base/chinaTime'
import type { Gcj02 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { formatRelativeTime } from '../common/timeAgo'
import { isRough, type LocationFix } from './locationFix'
import { firstKnownLocation } from './storedLocation'

/** Milliseconds for which a measured place counts as the present one. */
const staysPresent = 3 * minuteMs

/** The user's position, the same for all screens. Only files of this folder publish it. */
class CurrentLocation {
  private published?: LocationFix
  /** When the phone has last measured that the user is there. No page is drawn again for that alone. */
  private seenAt = 0
  /** Nothing was measured for so long that he may be elsewhere. */
  private isOld = false

  constructor() {
    makeModel<this, 'published' | 'seenAt'>(this, {
      published: observableRef,
      seenAt: false,
      measuredAt: false,
      exactPosition: false,
      ago: false,
    })
  }

  /** From the last run until something newer is known. */
  get fix(): LocationFix | undefined {
    return this.published ?? firstKnownLocation()
  }

  /** Else only the network has told a place, or nobody has. */
  get isMeasured(): boolean {
    return this.fix?.isIpLocation === false
  }

  get position(): Gcj02 | undefined {
    return this.fix?.gcj02
  }

  /** Where the user is now; missing while that is known only roughly, or the phone has said nothing for some minutes. */
  get exactPosition(): Gcj02 | undefined {
    return this.isOld ? undefined : this.exactWithin(staysPresent)?.gcj02
  }

  /** For what is kept of the place: only if it was measured in the last so many milliseconds. */
  exactWithin(milliseconds: number): LocationFix | undefined {
    const { fix } = this
    const age = Date.now() - this.measuredAt
    const isKnown = fix && !isRough(fix) && age >= 0 && age <= milliseconds
    return isKnown ? { ...fix, timestamp: this.measuredAt } : undefined
  }

  /** By the phone's clock, in milliseconds. */
  get measuredAt(): number {
    return this.published ? this.seenAt : (this.fix?.timestamp ?? 0)
  }

  /** "12分钟前" */
  get ago(): string {
    return formatRelativeTime(this.measuredAt / 1000)
  }

  publish(fix: LocationFix) {
    this.published = fix
    this.seenAt = fix.timestamp ?? Date.now()
    this.isOld = false
  }

  /** The phone has measured the same place again, about as well as before. */
  confirm({ timestamp = Date.now() }: LocationFix) {
    this.seenAt = timestamp
    this.isOld = false
  }

  /** Time has passed: pages that show the place are drawn again if it has grown old. */
  lookAtAge() {
    this.isOld = !this.exactWithin(staysPresent)
  }
}

export const currentLocation = new CurrentLocation()
