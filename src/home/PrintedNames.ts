import { convertCoordinates } from '../base/coordinates'
import { listOf } from '../base/readers'
import { Latest } from '../common/loading/Latest'
import { loadFailedText } from '../common/loading/LoadState'
import type { PageLife } from '../common/PageLife'
import { baseMaps } from '../map/BaseMaps'
import type { MapRenderer } from '../map/MapRenderer'
import type { MapTap } from '../map/mapReports'
import { isRoadMap, isSystemSource } from '../map/mapSource'
import { fetchData } from '../net/answer'
import { apiGet } from '../net/api'
import { deployment } from '../platform/deployment'
import { logDebug } from '../platform/log'
import type { LongPress } from './LongPress'
import { openFound } from './pickedPlaces'
import { readSearchResult } from './search/searchResult'

/** Milliseconds after which nobody expects an answer to his tap any more. */
const patience = 3000

/** The zoom of the map from which on its tiles name beaches, harbours and their like. */
const leastZoom = 10

/** Names of places that the tiles show. Our own server has written them, and knows what lies under a finger. */
export class PrintedNames {
  private readonly latest: Latest

  constructor(
    life: PageLife,
    private readonly map: MapRenderer,
    private readonly press: LongPress,
  ) {
    this.latest = new Latest(life)
  }

  /** Opens what a name stands for, unless the user has gone on meanwhile. */
  async tapped({ position }: MapTap) {
    const { journeys, camera } = this.map
    if (camera.zoom < leastZoom || !areOurs()) return
    const { lat, lng: lon } = convertCoordinates(position, 'gcj02')
    // Tiles of 256 pixels are a zoom ahead of the map.
    const question = { lat, lon, zoom: Math.round(camera.zoom + 1) }
    await this.latest.run(
      signal =>
        fetchData(
          apiGet('/v1/map/nameAt', question, {
            signal: AbortSignal.any([signal, AbortSignal.timeout(patience)]),
          }),
          listOf(readSearchResult),
          loadFailedText,
        ),
      ([place]) => {
        if (place && journeys === this.map.journeys) void openFound(this.press, place, 'map:name')
      },
      () => logDebug('地名没有查到'),
    )
  }

  forget() {
    this.latest.cancel()
  }
}

function areOurs(): boolean {
  const { base, roads } = baseMaps
  const written = roads ?? (base && isRoadMap(base) ? base : undefined)
  return deployment.ownServer && written !== undefined && isSystemSource(written)
}
