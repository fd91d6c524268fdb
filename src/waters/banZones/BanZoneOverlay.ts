import { observableRef } from 'mobx'
import { type BanZone, type BanZoneFeature, banZoneFromProperties } from '../../banZones/banZone'
import { closedWaters } from '../../banZones/closedWaters'
import type { Position } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { showToast } from '../../common/popups/toast'
import { dataLayers } from '../../map/dataLayers/DataLayers'
import type { MapLayer } from '../../map/mapLayer'
import type { HomeMap, MapOverlay } from '../../map/mapOverlay'
import type { MapHit, MapRegion } from '../../map/mapReports'
import { banZoneLayers, banZonePicture } from './banZoneLayers'

const leastZoom = 6
/** Milliseconds until all zones are fetched, which nobody waits for. */
const keepingDelay = 10_000

/** Where fishing is banned, for everybody who has not hidden it. */
export class BanZoneOverlay implements MapOverlay {
  /** Whose sheet is open. */
  shown?: BanZone
  /** Where the user has tapped it. */
  tappedAt?: Position
  private zones: readonly BanZoneFeature[] = []
  private allKept = false

  constructor(private readonly home: HomeMap) {
    makeModel<this, 'zones' | 'home' | 'allKept'>(this, {
      home: false,
      allKept: false,
      picture: false,
      shown: observableRef,
      tappedAt: observableRef,
      zones: observableRef,
    })
    home.map.draw('ban-zone-source', 'wgs84', () => [...this.zones])
  }

  get layers(): MapLayer[] {
    return dataLayers.showBanZones ? banZoneLayers : []
  }

  get basis(): string {
    return this.layers.length > 0 ? 'shown' : ''
  }

  readonly picture = banZonePicture

  async refresh(region: MapRegion, signal: AbortSignal) {
    this.keepAll()
    if (this.layers.length === 0 || region.zoom < leastZoom) return
    try {
      const zones = await closedWaters.fetchInView(region, signal)
      if (!signal.aborted) this.show(zones)
    } catch (error) {
      const last = await closedWaters.known()
      if (last && !signal.aborted) this.show(last.value)
      throw error
    }
  }

  /** Also while the map doesn't show them: pages, the index and a long press ask for them without a network. */
  private keepAll() {
    if (this.allKept) return
    this.allKept = true
    void closedWaters.recall()
    this.home.life.after(keepingDelay, () =>
      closedWaters.fetchAll().catch(() => {
        this.allKept = false
      }),
    )
  }

  private show(zones: readonly BanZoneFeature[]) {
    this.zones = zones
  }

  /** Out of season whoever taps a river wants to know how it bites. */
  givesWay({ properties }: MapHit): boolean {
    return properties.isCurrentlyBanned === false
  }

  tapped({ properties, position }: MapHit): boolean {
    this.shown = banZoneFromProperties(properties)
    this.tappedAt = position
    return this.shown !== undefined
  }

  close() {
    this.shown = undefined
  }

  hide() {
    this.close()
    dataLayers.setShowBanZones(false)
    showToast('已隐藏禁钓区图层，可到【图层】中重新开启')
  }
}
