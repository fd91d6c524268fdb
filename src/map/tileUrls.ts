import { deployment } from '../platform/deployment'
import { addressOfTile, expandTileUrls, type MapSource } from '../shared/mapSource'

/** An address that begins with a slash leads to the app's own server. */
const fromHere = (source: MapSource): MapSource =>
  source.tileUrl.startsWith('/') ? { ...source, tileUrl: deployment.webHost + source.tileUrl } : source

/** Where the phone asks for a source's tiles, one address for each of its servers. */
export const tileUrlsOf = (source: MapSource) => expandTileUrls(fromHere(source))

export const tileUrlOf = (source: MapSource, tile: Record<'x' | 'y' | 'z', number>) =>
  addressOfTile(fromHere(source), tile)
