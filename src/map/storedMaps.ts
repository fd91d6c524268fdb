/*
 * Keeps the list of map sources and the user's display choices in stored preferences.
 * `storeSources` writes a new list twice: in full, with the tile addresses worked out for each
 * source, and as a short summary of one standard and one satellite map. Here only the full list is
 * read back, through `readStoredSources`.
 */
import { anyRecord, map, optional, orElse, type RecordOf, record, text, yesNo } from '../base/readers'
import {
  baseMapsOf,
  isSatelliteSource,
  type MapSource,
  matchRoadNetworkOverlay,
  readMapSources,
  roadNetworksOf,
} from '../shared/mapSource'
import { preference } from '../store/preferences'
import { noteFormerMaps } from './tiles/formerMaps'
import { tileUrlsOf } from './tileUrls'

/** The list of map sources as the server last gave it; the map starts from it without a network. */
const storedSources = preference('mapLayers', record({ gisList: readMapSources }))

const displaySettings = {
  activeGisId: optional(text),
  activeRoadNetworkId: optional(text),
  showRoadNetwork: orElse(yesNo, false),
  showCenterCross: orElse(yesNo, true),
}
/** What the user chose; missing until they chose anything. */
export type MapDisplaySettings = RecordOf<typeof displaySettings>
export const storedDisplaySettings = preference('mapConfig', record(displaySettings))

/** The addresses of a standard and a satellite map in short, for whoever reads no more than that. */
const storedSummary = preference(
  'defaultMapLayer',
  map(anyRecord, summary => summary),
)

export const readStoredSources = (): MapSource[] => storedSources.get()?.gisList ?? []

export function storeSources(sources: MapSource[], activeId: string | undefined) {
  // Needs the former list, which is still the stored one at this point, so it has to come before
  // the new list is set.
  noteFormerMaps(readStoredSources(), sources)
  const gisList = sources.map(source => {
    const tiles = tileUrlsOf(source)
    return { ...source, active: source.id === activeId, tiles, luwang: source.tileType === 2 ? tiles : [] }
  })
  void storedSources.set({ gisList })
  void storedSummary.set(summaryOf(sources))
}

function summaryOf(sources: MapSource[]) {
  const standard = firstOfKind(sources, false)
  const satellite = firstOfKind(sources, true)
  const chosen = standard ?? satellite
  // Where one kind is missing, the other fills in: with a satellite map alone, `vectorUrls` and
  // `wxUrls` are the same. Without any base map both are empty, and the zoom range is 0 to 22.
  return {
    sourcesNum: chosen?.sourcesNum ?? '',
    vectorUrls: urlsWithRoads(standard ?? satellite, sources),
    wxUrls: urlsWithRoads(satellite ?? standard, sources),
    coordinateType: chosen?.coordinateType ?? 'gcj02',
    zoomMin: chosen?.zoomMin ?? 0,
    zoomMax: chosen?.zoomMax ?? 22,
    vectorCoordinateType: (standard ?? satellite)?.coordinateType,
    wxCoordinateType: (satellite ?? standard)?.coordinateType,
  }
}

function firstOfKind(sources: MapSource[], satellite: boolean): MapSource | undefined {
  const kind = baseMapsOf(sources).filter(source => isSatelliteSource(source) === satellite)
  // A map in gcj02 wins even when it stands later in the list; otherwise the first of its kind is
  // taken, or undefined if there is none.
  return kind.find(source => source.coordinateType === 'gcj02') ?? kind[0]
}

function urlsWithRoads(base: MapSource | undefined, sources: MapSource[]): string[] {
  const roads = base && matchRoadNetworkOverlay(base, roadNetworksOf(sources))
  // The base map's addresses come before those of its roads, and an address that both share is
  // kept once. Without a base map there are no roads either, and the list is empty.
  return [...new Set([base, roads].flatMap(source => (source ? tileUrlsOf(source) : [])))]
}
