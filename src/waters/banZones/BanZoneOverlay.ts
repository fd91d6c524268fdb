import type { Feature } from 'geojson'
import { observableRef, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { showToast } from '../../common/popups/toast'
import { dataLayers } from '../../map/dataLayers/DataLayers'
import type { MapLayer } from '../../map/mapLayer'
import type { HomeMap, MapOverlay } from '../../map/mapOverlay'
import type { MapHit, MapRegion } from '../../map/mapReports'
import { session } from '../../store/session'
import { pointIcon } from '../onMap/pointIcons'
import { fetchBanZones } from './api'
import { type BanZone, banZoneFromProperties } from './banZone'
import { banZoneLayers } from './banZoneLayers'

const leastZoom = 6

/** Where fishing is banned, for who is signed in, unless he has hidden it. */
export class BanZoneOverlay implements MapOverlay {
  /** Whose sheet is open. */
  shown?: BanZone
  private zones: readonly Feature[] = []

  constructor({ map }: HomeMap) {
    makeModel<this, 'zones'>(this, { picture: false, shown: observableRef, zones: observableRef })
    map.draw('ban-zone-source', 'wgs84', () => [...this.zones])
  }

  get layers(): MapLayer[] {
    return session.signedIn && dataLayers.showBanZones ? banZoneLayers : []
  }

  get basis(): string {
    return this.layers.length > 0 ? 'shown' : ''
  }

  readonly picture = pointIcon

  async refresh(region: MapRegion, signal: AbortSignal) {
    if (this.layers.length === 0 || region.zoom < leastZoom) return
    const zones = await fetchBanZones(region, signal)
    if (signal.aborted) return
    runInAction(() => {
      this.zones = zones
    })
  }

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
