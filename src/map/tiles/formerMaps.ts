import { isSystemSource, type MapSource, readMapSources } from '../../shared/mapSource'
import { preference } from '../../store/preferences'
import { tileUrlOf, tileUrlsOf } from '../tileUrls'

/**
 * The system's maps with other addresses than now. A login that ends changes them, as guests get other tiles than users,
 * and so may the operator; what was kept for a trip lies under the former ones.
 */
const formerMaps = preference('formerMapLayers', readMapSources, [])

/** So many addresses of one map. */
const most = 3

export function noteFormerMaps(before: readonly MapSource[], now: readonly MapSource[]) {
  const isOther = (source: MapSource) =>
    isSystemSource(source) && now.some(({ id, tileUrl }) => id === source.id && tileUrl !== source.tileUrl)
  const left = [...before.filter(isOther), ...formerMaps.get()]
  const kept = left.filter((source, index) => {
    const earlier = left.slice(0, index).filter(({ id }) => id === source.id)
    return earlier.length < most && earlier.every(({ tileUrl }) => tileUrl !== source.tileUrl)
  })
  void formerMaps.set(kept)
}

/** Where the same tile of the same map lay before. */
export function formerAddresses(address: string, maps: readonly MapSource[]): string[] {
  const former = formerMaps.get()
  for (const source of [...maps, ...former]) {
    const tile = tileAt(source, address)
    if (!tile) continue
    const same = former.filter(
      ({ id, coordinateType, tileSize }) =>
        id === source.id && coordinateType === source.coordinateType && tileSize === source.tileSize,
    )
    return same.map(each => tileUrlOf(each, tile)).filter(each => each !== address)
  }
  return []
}

/** Missing where the address is of another map. */
function tileAt(source: MapSource, address: string) {
  for (const template of tileUrlsOf(source)) {
    const names: string[] = template.match(/\{[xyz]\}/g) ?? []
    const parts = template.split(/\{[xyz]\}/).map(part => part.replace(/\W/g, '\\$&'))
    const found = new RegExp(`^${parts.join('(\\d+)')}$`).exec(address)?.slice(1)
    if (!found) continue
    const at = (name: string) => Number(found[names.indexOf(name)])
    return { x: at('{x}'), y: at('{y}'), z: at('{z}') }
  }
  return undefined
}
