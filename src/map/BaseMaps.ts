import { runInAction } from 'mobx'
import { makeModel } from '../base/model'
import { logWarning } from '../platform/log'
import {
  baseMapsOf,
  fallbackSource,
  isRoadMap,
  isSatelliteSource,
  isSystemSource,
  type MapSource,
  matchRoadNetworkOverlay,
  pickDefaultBaseMap,
  roadNetworksOf,
} from '../shared/mapSource'
import { callerNow } from '../store/session'
import { fetchMapSources } from './api'
import { type MapDisplaySettings, readStoredSources, storedDisplaySettings, storeSources } from './storedMaps'
import { startAnew } from './tiles/keptTiles'

export type MapKind = 'satellite' | 'vector'

/** How long a first start waits for the server before it takes the fallback. */
const patience = 5000

/**
 * The base maps on offer and the user's choice among them, the same for every map of the app. All of it
 * follows from what the phone has stored.
 */
export class BaseMaps {
  /** Once it is true, a phone without any stored map takes the fallback. */
  private waitedLongEnough = false
  private running?: { caller: string; answer: Promise<boolean> }

  constructor(private readonly fetchSources: () => Promise<MapSource[]> = fetchMapSources) {
    makeModel<this, 'fetchSources' | 'running'>(this, { fetchSources: false, running: false })
  }

  get baseMaps(): MapSource[] {
    return baseMapsOf(readStoredSources())
  }

  get roadNetworks(): MapSource[] {
    return roadNetworksOf(readStoredSources())
  }

  /** Missing only while a first start waits for the server. */
  get base(): MapSource | undefined {
    const chosen = this.baseMaps.find(source => source.id === this.settings?.activeGisId)
    return chosen ?? pickDefaultBaseMap(this.baseMaps) ?? (this.waitedLongEnough ? fallbackSource : undefined)
  }

  /** The road network that fits the base map, whether or not it is shown. */
  get fittingRoads(): MapSource | undefined {
    return this.base && this.roadsFitting(this.base)
  }

  private roadsFitting(base: MapSource): MapSource | undefined {
    const chosen = this.roadNetworks.find(source => source.id === this.settings?.activeRoadNetworkId)
    return chosen?.coordinateType === base.coordinateType
      ? chosen
      : matchRoadNetworkOverlay(base, this.roadNetworks)
  }

  /** Over a road map they would only be drawn twice. */
  get roads(): MapSource | undefined {
    const wanted = this.showRoadNetwork && this.base && !isRoadMap(this.base)
    return wanted ? this.fittingRoads : undefined
  }

  get showRoadNetwork(): boolean {
    return this.settings?.showRoadNetwork ?? true
  }

  get showCenterCross(): boolean {
    return this.settings?.showCenterCross ?? true
  }

  /** For a map of a given kind: the user's own choice when it is one, else the usual one; with its roads. */
  tilesOfKind(kind: MapKind): { base?: MapSource; roads?: MapSource } {
    const fits = (source: MapSource) => isSatelliteSource(source) === (kind === 'satellite')
    const usual = pickDefaultBaseMap(this.baseMaps.filter(fits)) ?? this.base
    const base = this.base && fits(this.base) ? this.base : usual
    const withRoads = base && !isRoadMap(base)
    return { base, roads: withRoads ? matchRoadNetworkOverlay(base, this.roadNetworks) : undefined }
  }

  choose(base: MapSource) {
    if (base.id !== this.base?.id)
      this.save({ activeGisId: base.id, activeRoadNetworkId: this.roadsFitting(base)?.id })
  }

  setShowRoadNetwork(shown: boolean) {
    if (shown !== this.showRoadNetwork) this.save({ showRoadNetwork: shown })
  }

  setShowCenterCross(shown: boolean) {
    if (shown !== this.showCenterCross) this.save({ showCenterCross: shown })
  }

  /** The base map stays as it is. */
  resetDisplay() {
    this.save({ showRoadNetwork: false, showCenterCross: true, activeRoadNetworkId: undefined })
  }

  /** Gives whether the server had maps to offer; without them everything stays as it was. */
  refresh(): Promise<boolean> {
    const caller = callerNow()
    if (this.running?.caller === caller) return this.running.answer
    const answer = this.load(caller).finally(() => {
      if (this.running?.answer === answer) this.running = undefined
    })
    this.running = { caller, answer }
    return answer
  }

  private async load(caller: string): Promise<boolean> {
    const timer = setTimeout(this.stopWaiting, patience)
    try {
      const sources = await this.fetchSources()
      // Somebody has signed in or left meanwhile, and has other maps.
      if (caller !== callerNow()) return this.refresh()
      const usual = pickDefaultBaseMap(baseMapsOf(sources))
      if (!usual) return false
      await Promise.all(this.changedByUser(sources).map(({ tileUrl }) => startAnew(tileUrl)))
      runInAction(() => storeSources(sources, this.settings?.activeGisId ?? usual.id))
      return true
    } catch (error) {
      logWarning('默认地图数据获取失败，使用已有地图', error)
      return false
    } finally {
      clearTimeout(timer)
      this.stopWaiting()
    }
  }

  /** Perhaps on another phone. */
  private changedByUser(sources: MapSource[]): MapSource[] {
    const before = new Map(readStoredSources().map(({ id, tileUrl }) => [id, tileUrl]))
    return sources.filter(
      source => !isSystemSource(source) && (before.get(source.id) ?? source.tileUrl) !== source.tileUrl,
    )
  }

  private stopWaiting = () =>
    runInAction(() => {
      this.waitedLongEnough = true
    })

  private get settings(): MapDisplaySettings | undefined {
    return storedDisplaySettings.get()
  }

  private save(change: Partial<MapDisplaySettings>) {
    void storedDisplaySettings.set({
      activeGisId: this.base?.id,
      activeRoadNetworkId: this.fittingRoads?.id,
      showRoadNetwork: this.showRoadNetwork,
      showCenterCross: this.showCenterCross,
      ...change,
    })
  }
}

export const baseMaps = new BaseMaps()
