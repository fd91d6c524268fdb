/*
 * Draws the fishing ban zones on the map and keeps the one that was tapped. Sign-in and the layer
 * switch together decide `layers`, on which both `basis` and `refresh` depend.
 */
import type { Feature } from 'geojson'
import { observableRef, runInAction } from 'mobx'
import { makeModel } from '../../common/model'
import { showToast } from '../../common/overlays/toast'
import type { OverlayLayerId } from '../../map/layerCatalogue'
import type { MapRenderer } from '../../map/MapRenderer'
import type { MapHit, MapOverlay, MapRegion } from '../../map/mapOverlay'
import { session } from '../../store/session'
import { fetchBanZones } from '../api'
import { dataLayers } from '../layers/DataLayers'
import { type BanZone, banZoneFromProperties } from './banZone'
import { pointIcon } from './pointIcons'

const leastZoom = 6

/** Where fishing is banned, for who is signed in, unless he has hidden it. */
export class BanZoneOverlay implements MapOverlay {
  /** Whose sheet is open. */
  shown?: BanZone
  /**
   * Observed by reference, so it has to be replaced, not changed in place.
   */
  private zones: readonly Feature[] = []

  constructor(map: MapRenderer) {
    makeModel<this, 'zones'>(this, { picture: false, shown: observableRef, zones: observableRef })
    map.draw('ban-zone-source', 'wgs84', () => [...this.zones])
  }

  get layers(): OverlayLayerId[] {
    return session.signedIn && dataLayers.showBanZones
      ? ['ban-zone-fill', 'ban-zone-border', 'ban-zone-label']
      : []
  }

  get basis(): string {
    return this.layers.length > 0 ? 'shown' : ''
  }

  readonly picture = pointIcon

  async refresh(region: MapRegion, signal: AbortSignal) {
    // Leaves the zones already loaded untouched: zoom 5 fetches nothing, zoom 6 does.
    if (this.layers.length === 0 || region.zoom < leastZoom) return
    const zones = await fetchBanZones(region, signal)
    // An answer to an aborted request would otherwise overwrite newer zones.
    if (signal.aborted) return
    runInAction(() => {
      this.zones = zones
    })
  }

  /**
   * Unreadable properties clear `shown` and leave the tap to whatever lies below.
   */
  tapped({ properties }: MapHit): boolean {
    this.shown = banZoneFromProperties(properties)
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
