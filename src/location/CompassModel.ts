import { observableRef, runInAction } from 'mobx'
import { dayMs } from '../base/chinaTime'
import { makeModel } from '../base/model'
import { clamp, normalizeHeading360 } from '../base/numbers'
import type { PageLife } from '../common/PageLife'
import { type PhoneTilt, watchHeading, watchTilt } from '../platform/orientation'
import { currentLocation } from './currentLocation'
import { unwindHeading } from './heading'
import { doubtText, isRough, type LocationFix } from './locationFix'
import { ipLocationFix } from './locationService'
import { locateWithPlaceNames } from './startPosition'

const shortestPause = 50
const directions = ['北', '东北', '东', '东南', '南', '西南', '西', '西北']
const level = 25

export class CompassModel {
  /** Degrees clockwise from north. */
  heading?: number = undefined
  /** The heading without a jump at north: what the dial is turned back by. */
  rotation = 0
  compassSupported = true
  /** Design units from the left and lower edge of the level, 25 in the middle. */
  bubble = { x: level, y: level }
  private locating = true
  /** By the address of the network connection, where the phone doesn't know better. */
  private rough?: LocationFix = undefined
  private turnedAt = 0

  constructor(life: PageLife) {
    makeModel<this, 'turnedAt' | 'rough'>(this, { turnedAt: false, rough: observableRef })
    const turned = (measured: { heading: number }) => this.onCompassHeading(measured.heading)
    life.onEnd(watchHeading(turned, () => this.onCompassMissing()))
    life.onEnd(watchTilt(tilt => this.onCompassTilt(tilt)))
    void this.locateForCompass()
  }

  get headingText(): string {
    if (!this.compassSupported) return '当前设备不支持指南针'
    if (this.heading === undefined) return '--'
    const degrees = Math.round(this.heading) % 360
    return `${degrees}°${directions[Math.floor(((degrees + 23) % 360) / 45)]}`
  }

  onCompassHeading(heading: number) {
    const now = Date.now()
    if (!Number.isFinite(heading) || now - this.turnedAt < shortestPause) return
    this.turnedAt = now
    this.compassSupported = true
    this.heading = normalizeHeading360(heading)
    this.rotation = unwindHeading(this.rotation, this.heading)
  }

  private onCompassMissing() {
    this.compassSupported = false
  }

  /** The bubble floats to the edge that is up. */
  onCompassTilt({ x, y }: PhoneTilt) {
    const offset = (gravity: number) => level + clamp(10 * gravity, -20, 20)
    this.bubble = { x: offset(x), y: offset(y) }
  }

  get positionLine(): string {
    const { fix } = this
    if (!fix) return this.locating ? '定位中...' : '定位失败'
    const { lat, lng } = fix.wgs84
    if (isRough(fix)) return `大致位置 经度:${lng.toFixed(1)} 纬度:${lat.toFixed(1)} WGS84`
    const age = currentLocation.exactPosition ? '' : `${currentLocation.ago} `
    return `${age}经度:${lng.toFixed(3)} 纬度:${lat.toFixed(3)} WGS84${doubtText(fix)}`
  }

  /** City and district, as far as they are known. */
  get placeNames(): string[] {
    return [this.fix?.city, this.fix?.district].filter(name => name !== undefined)
  }

  /** It moves with the user. What was known before the page opened may be a place that he has left. */
  private get fix(): LocationFix | undefined {
    return this.locating ? undefined : (currentLocation.exactWithin(dayMs) ?? this.rough)
  }

  private async locateForCompass() {
    const fix = await locateWithPlaceNames({ shortTimeout: false })
    const rough = fix ?? (await ipLocationFix())
    runInAction(() => {
      this.locating = false
      this.rough = rough
    })
  }
}
