import { makeAutoObservable, runInAction } from 'mobx'
import { convertCoordinates } from '../../common/coordinates'
import type { MapRenderer } from '../../map/MapRenderer'
import type { MapOverlay, MapRegion } from '../../map/mapOverlay'
import { session } from '../../store/session'
import { askNearestWater } from '../api'
import { dataLayers } from '../layers/DataLayers'

/** Draws nothing, but knows whether the camera stands by a water, where a catch is likely to be reported. */
export class NearWater implements MapOverlay {
  near = false
  readonly layers = []

  constructor(private readonly map: MapRenderer) {
    makeAutoObservable<this, 'map'>(this, { map: false, layers: false })
  }

  /** Who has switched the waters off is not asked about them. */
  private get asked(): boolean {
    return session.signedIn && dataLayers.isLayerShown('water-areas-layer')
  }

  get basis(): string {
    return this.asked ? 'asked' : ''
  }

  async refresh(_region: MapRegion, signal: AbortSignal) {
    const center = convertCoordinates(this.map.camera.center, 'gcj02')
    const near = this.asked && (await askNearestWater(center, signal))
    if (signal.aborted) return
    runInAction(() => {
      this.near = near
    })
  }
}
