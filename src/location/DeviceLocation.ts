import type { PhoneLocator, PhonePosition } from '../platform/geolocation'
import { fixFromPhone, type LocationFix } from './locationFix'

/** Milliseconds for which a measurement answers the next question, too. */
const staysFresh = 5000
/** Milliseconds of one measurement. A caller may give up earlier; later ones then get its result. */
const measuringLimit = 10_000

/** The phone's positions for any number of callers at once: whoever waits gets the next one that comes. */
export class DeviceLocation {
  private last?: LocationFix
  private measuring = false
  private streams = 0
  private waiting = new Set<{ resolve: (fix: LocationFix) => void; reject: (error: Error) => void }>()

  constructor(private readonly locator: PhoneLocator) {}

  request(timeLimit: number): Promise<LocationFix> {
    const age = Date.now() - (this.last?.timestamp ?? 0)
    if (this.last && age >= 0 && age < staysFresh) return Promise.resolve(this.last)
    return new Promise((resolve, reject) => {
      const caller = { resolve, reject }
      this.waiting.add(caller)
      setTimeout(() => {
        if (this.waiting.delete(caller)) reject(new Error('定位超时'))
      }, timeLimit)
      void this.measure()
    })
  }

  updates(interval: number, located: (fix: LocationFix) => void, failed: () => void): () => void {
    const stop = this.locator.watch(interval, position => located(this.arrived(position)), failed)
    this.streams++
    return () => {
      stop()
      this.streams--
    }
  }

  private async measure() {
    if (this.measuring) return
    this.measuring = true
    try {
      this.arrived(await this.locator.measure(measuringLimit))
    } catch {
      // Running updates may still bring a position in time.
      if (this.streams > 0) return
      for (const { reject } of this.releaseWaiting()) reject(new Error('定位失败'))
    } finally {
      this.measuring = false
    }
  }

  private arrived(position: PhonePosition): LocationFix {
    const fix = fixFromPhone(position)
    this.last = fix
    for (const { resolve } of this.releaseWaiting()) resolve(fix)
    return fix
  }

  private releaseWaiting() {
    const waiting = [...this.waiting]
    this.waiting.clear()
    return waiting
  }
}
