import { runInAction } from 'mobx'
import { makeModel } from '../base/model'
import { clamp, normalizeHeading360 } from '../base/numbers'
import type { PageLife } from '../common/PageLife'
import { type PhoneTilt, watchHeading, watchTilt } from '../platform/orientation'
import { unwindHeading } from './heading'
import { isRough, type LocationFix } from './locationFix'
import { getCurrentLocation } from './locationService'
import { resolvePointAddress } from './placeNames'

const shortestPause = 50
const directions = ['北', '东北', '东', '东南', '南', '西南', '西', '西北']
const level = 25

export class CompassModel {
  /** Degrees clockwise from north. */
  heading = 0
  /** The heading without a jump at north: what the dial is turned back by. */
  rotation = 0
  compassSupported = true
  /** Design units from the left and lower edge of the level, 25 in the middle. */
  bubble = { x: level, y: level }
  positionLine = '定位中...'
  /** City and district, as far as they are known. */
  placeNames: string[] = []
  private turnedAt = 0

  constructor(private readonly life: PageLife) {
    makeModel<this, 'turnedAt'>(this, { turnedAt: false })
    const turned = (measured: { heading: number }) => this.onCompassHeading(measured.heading)
    life.onEnd(watchHeading(turned, () => this.onCompassMissing()))
    life.onEnd(watchTilt(tilt => this.onCompassTilt(tilt)))
    void this.locateForCompass()
  }

  get headingText(): string {
    if (!this.compassSupported) return '当前设备不支持指南针'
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

  private async locateForCompass() {
    const fix = await getCurrentLocation()
    if (!this.life.open) return
    runInAction(() => {
      this.positionLine = fix ? lineOf(fix) : '定位失败'
    })
    if (!fix) return
    const { names } = await resolvePointAddress(fix.gcj02, this.life.signal)
    runInAction(() => {
      this.placeNames = [names.city, names.district].filter(name => name !== undefined)
    })
  }
}

const lineOf = ({ wgs84: { lat, lng }, ...fix }: LocationFix) =>
  isRough(fix)
    ? `大致位置 经度:${lng.toFixed(1)} 纬度:${lat.toFixed(1)} WGS84`
    : `经度:${lng.toFixed(3)} 纬度:${lat.toFixed(3)} WGS84`
