import { observableRef, runInAction } from 'mobx'
import { dayOf } from '../base/chinaTime'
import { convertBox, type Position } from '../base/coordinates'
import { makeModel } from '../base/model'
import { isSameDay } from '../common/days'
import type { Known } from '../common/loading/LoadState'
import { PlainQuestion } from '../common/loading/PlainQuestion'
import type { MapRegion } from '../map/mapReports'
import { apiGet } from '../net/api'
import { trueNow } from '../net/serverClock'
import { loadFailedText } from '../net/userTexts'
import { deployment } from '../platform/deployment'
import { isInSeason, type Season, type SeasonNotes, seasonNotes } from '../shared/season'
import { asOnDay, type BanZone, type BanZoneFeature, readBanZoneCollection, zonesAt } from './banZone'

/** Kept whatever region they were about. */
const zonesInView = new PlainQuestion('banZones', readBanZoneCollection, { forEverybody: true })
const allZones = new PlainQuestion('allBanZones', readBanZoneCollection, { forEverybody: true })

const china = { minLng: 73, minLat: 17, maxLng: 136, maxLat: 54, zoom: 12 }

/** Where the phone knows fishing to be forbidden today, with a network or without. */
class ClosedWaters {
  private all?: Known<BanZoneFeature[]>
  private inView?: Known<BanZoneFeature[]>
  private recalled?: Promise<void>

  constructor() {
    makeModel<this, 'all' | 'inView' | 'recalled'>(this, {
      all: observableRef,
      inView: observableRef,
      recalled: false,
    })
  }

  async fetchInView({ box, zoom }: MapRegion, signal: AbortSignal): Promise<BanZoneFeature[]> {
    const { west, south, east, north } = convertBox(box, 'wgs84')
    const question = { minLng: west, minLat: south, maxLng: east, maxLat: north, zoom: Math.trunc(zoom) }
    const value = await zonesInView.ask(apiGet('/v1/banZone/bbox', question, { signal }), loadFailedText)
    runInAction(() => {
      this.inView = heardNow(value)
    })
    return value
  }

  /** For places far from where the user looks: our own server has few enough zones to keep them all. */
  async fetchAll() {
    if (!deployment.ownServer) return
    await this.recall()
    if (this.all && isSameDay(this.all.time, trueNow())) return
    const value = await allZones.ask(apiGet('/v1/banZone/bbox', china), loadFailedText)
    runInAction(() => {
      this.all = heardNow(value)
    })
  }

  /** Reads what the phone has kept; before that, all waters seem open. */
  recall(): Promise<void> {
    this.recalled ??= this.readKept()
    return this.recalled
  }

  private async readKept() {
    const [all, inView] = await Promise.all([allZones.known(), zonesInView.known()])
    runInAction(() => {
      this.all ??= all
      this.inView ??= inView
    })
  }

  /** Of the whole country where the server has told them, with those that it has added since. */
  private ofToday(): Known<BanZoneFeature[]> | undefined {
    const [all, inView] = [asOfToday(this.all), asOfToday(this.inView)]
    if (!all || !inView || inView.time < all.time) return all ?? inView
    const known = new Set(all.value.map(({ properties }) => properties.name))
    return {
      ...all,
      value: [...all.value, ...inView.value.filter(({ properties }) => !known.has(properties.name))],
    }
  }

  async known() {
    await this.recall()
    return this.ofToday()
  }

  /** A zone without a known season counts as closed on other days. */
  isClosed(place: Position): boolean {
    return this.zonesAt(place).some(({ isCurrentlyBanned }) => isCurrentlyBanned)
  }

  /** Whether a place is closed by its season; missing where the phone knows none. */
  isInSeason(place: Position): boolean | undefined {
    return this.seasonsAt(place)?.some(season => isInSeason(season, dayOf(trueNow())))
  }

  notesOn(place: Position): SeasonNotes {
    return seasonNotes(this.seasonsAt(place) ?? [], dayOf(trueNow()))
  }

  private zonesAt(place: Position): BanZone[] {
    return zonesAt(this.ofToday()?.value ?? [], place)
  }

  private seasonsAt(place: Position): Season[] | undefined {
    const zones = this.zonesAt(place)
    const seasons = zones.flatMap(({ season }) => season ?? [])
    return seasons.length > 0 && seasons.length === zones.length ? seasons : undefined
  }
}

function heardNow(zones: BanZoneFeature[]): Known<BanZoneFeature[]> {
  const time = new Date(trueNow())
  return { value: asOnDay(zones, dayOf(time), dayOf(time)), time }
}

function asOfToday(last?: Known<BanZoneFeature[]>): Known<BanZoneFeature[]> | undefined {
  const now = new Date(trueNow())
  if (!last || isSameDay(last.time, now)) return last
  return { ...last, value: asOnDay(last.value, dayOf(now), dayOf(last.time)) }
}

export const closedWaters = new ClosedWaters()
