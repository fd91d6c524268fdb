/*
 * Serves the list of base maps and lets signed-in users keep sources of their own. The list joins
 * the operator's maps, or the drawn ones where there are none, with the rows of the asking user.
 * What is saved passes through readSource first, and changing or deleting matches the owner as
 * well as the id. A scanned code is only turned into a source and handed back; nothing is stored
 * until it is saved.
 */
import { canonicalCoordinateType } from '../../src/base/coordinates'
import { anyRecord, jsonText } from '../../src/base/readers'
import { tileAddress } from '../../src/shared/mapSource'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import type { Database } from '../database'
import { onRepeat, withDraftIds } from '../draftIds'
import type { Params } from '../params'
import { underAppEnding, zooms } from '../tiles/tileRoutes'

/**
 * The row in sqlite_sequence makes the first added source number 1001, clear of the drawn maps' 1
 * to 12. AUTOINCREMENT also keeps the id of a deleted source from being given out again.
 */
const tables = `
  CREATE TABLE map_sources (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER NOT NULL, name TEXT NOT NULL, tile_url TEXT NOT NULL,
    coordinate_type TEXT NOT NULL, zoom_min INTEGER NOT NULL, zoom_max INTEGER NOT NULL);
  ${withDraftIds('map_sources')}
  INSERT INTO sqlite_sequence VALUES ('map_sources', 1000);
`

/**
 * The order has to be that of the values in saveMap, which fill the placeholders by position. The
 * user and the draft id follow them.
 */
const written = ['name', 'tile_url', 'coordinate_type', 'zoom_min', 'zoom_max']
const insert = `
  INSERT INTO map_sources (${written}, user_id, draft_id) VALUES (?, ?, ?, ?, ?, ?, ?) ${onRepeat(written)}`

const credits = '示例地图 © OpenStreetMap · GeoNames · GSHHG · NASA'

/**
 * The kind and system make up the path: roads in WGS84 come from /tiles/roads-wgs84/, while GCJ-02
 * goes without an ending. A tileType of 2 marks a road network.
 */
function ownMap(id: number, name: string, kind: string, type: 'jpg' | 'png', wgs84 = false) {
  return {
    id,
    name,
    tileUrl: `/tiles/${kind}${wgs84 ? '-wgs84' : ''}/{z}/{x}/{y}.${type}`,
    tileType: kind === 'roads' ? 2 : 0,
    coordinateType: wgs84 ? 'wgs84' : 'gcj02',
    hostStart: 0,
    hostEnd: 0,
    zoomMin: zooms.min,
    zoomMax: zooms.max,
    tileSize: 256,
    type: 'raster',
    logo: kind === 'roads' ? '' : `/tiles/${kind}/12/3391/1760.jpg`,
    sourcesNum: credits,
    /** Not the user's to change. */
    sourcesType: -1,
  }
}

/**
 * Each coordinate system here has both a base map and a road network, so that roads can lie on a
 * map of their own system.
 */
const drawnMaps = [
  ownMap(1, '卫星影像', 'satellite', 'jpg'),
  ownMap(2, '标准地图', 'standard', 'jpg'),
  ownMap(3, '卫星影像 WGS84', 'satellite', 'jpg', true),
  ownMap(11, '路网', 'roads', 'png'),
  ownMap(12, '路网 WGS84', 'roads', 'png', true),
]

/** For users the app names waters and places itself; guests find those names on the tiles. */
const underApp = (source: (typeof drawnMaps)[number]) => ({
  ...source,
  tileUrl: source.tileUrl.replace(/(standard|roads)[^/]*/, kind => kind + underAppEnding),
})

/** Base maps: the operator's or our own, and those that users add. */
export function baseMapRoutes({ api, database, realMaps }: ServerParts) {
  database.tables('map', [tables])

  api.get('/v2/fisherMap/defaultMap', ({ user }) =>
    user
      ? [...(realMaps ?? drawnMaps.map(underApp)), ...sourcesOf(database, user.id)]
      : (realMaps ?? drawnMaps),
  )

  api.post('/v1/fisherMap/saveMap', { signedIn: true }, ({ params, user }) => {
    const source = readSource(params)
    const values = [source.name, source.tileUrl, source.coordinateType, source.zoomMin, source.zoomMax]
    // Without an id the source is new. Its draft id lets a repeated request find the row that the
    // first one wrote.
    const id = params.whole('id')
    if (id === undefined) {
      database.run(insert, ...values, user.id, params.text('draftId'))
      return
    }
    // Somebody else's source matches no row, just like one that doesn't exist, so both get the
    // same refusal.
    const { changes } = database.run(
      'UPDATE map_sources SET name = ?, tile_url = ?, coordinate_type = ?, zoom_min = ?, zoom_max = ? WHERE id = ? AND user_id = ?',
      ...values,
      id,
      user.id,
    )
    if (changes === 0) refuse('图源不存在')
  })

  api.get('/v1/fisherMap/deleteMap', { signedIn: true, kind: 'withdrawal' }, ({ params, user }) => {
    const { changes } = database.run(
      'DELETE FROM map_sources WHERE id = ? AND user_id = ?',
      params.whole('id'),
      user.id,
    )
    if (changes === 0) refuse('图源不存在')
  })

  api.post('/v1/fisherMap/scanCode', { signedIn: true }, ({ params }) =>
    sourceInCode(params.text('content') ?? ''),
  )
}

/**
 * The constants fill in what the table doesn't hold, so that the app reads these rows like the
 * drawn maps. A sourcesType of 0, not -1, marks them as the user's own.
 */
function sourcesOf(database: Database, userId: number) {
  return database.all(
    `SELECT id, name, tile_url AS tileUrl, 0 AS tileType, coordinate_type AS coordinateType, 0 AS hostStart,
      0 AS hostEnd, zoom_min AS zoomMin, zoom_max AS zoomMax, 256 AS tileSize, 'raster' AS type, 0 AS sourcesType
      FROM map_sources WHERE user_id = ? ORDER BY id`,
    userId,
  )
}

function readSource(params: Params) {
  const name = params.text('name') ?? refuse('请输入图源名称')
  const tileUrl = webTiles(params.text('tileUrl')) ?? refuse('瓦片地址需以 http 开头，并包含 {x}、{y}、{z}')
  const zoomMin = params.whole('zoomMin') ?? 0
  const zoomMax = params.whole('zoomMax') ?? 18
  // The bounds are checked after the defaults are in: a zoomMin of 19 without a zoomMax is
  // refused, as 19 is more than 18.
  if (zoomMin < 0 || zoomMax > 22 || zoomMin > zoomMax) refuse('缩放层级不正确')
  const coordinateType = canonicalCoordinateType(params.text('coordinateType'))
  return { name: name.slice(0, 24), tileUrl, coordinateType, zoomMin, zoomMax }
}

/** Addresses of our own server are no user's to add. */
const webTiles = (address?: string) => {
  // Gives undefined both for an address that tileAddress doesn't accept and for a path on this
  // server, so callers need one check.
  const tiles = tileAddress(address)
  return tiles?.startsWith('/') ? undefined : tiles
}

/** A code holds a whole source as JSON, or only the address of its tiles. */
function sourceInCode(content: string) {
  // Text that isn't a JSON record is taken as the address itself, and webTiles then decides
  // whether it is one.
  const source = jsonText(anyRecord)(content) ?? { tileUrl: content }
  const tileUrl = webTiles(String(source.tileUrl ?? source.url ?? '')) ?? refuse('二维码中没有可用的图源')
  // Without a name the address's host serves as one; the placeholders become 1 before it is
  // parsed. Missing zooms become 3 and 18, unreadable ones 0 and 18.
  return {
    name: String(source.name ?? new URL(tileUrl.replace(/\{\w+\}/g, '1')).hostname).slice(0, 24),
    tileUrl,
    coordinateType: canonicalCoordinateType(source.coordinateType ?? 'wgs84'),
    zoomMin: Number(source.zoomMin ?? 3) || 0,
    zoomMax: Number(source.zoomMax ?? 18) || 18,
  }
}
