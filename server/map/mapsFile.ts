/*
 * Turns the maps.json of the data folder into map sources, or stops with a SetupError that names
 * the file and what is wrong in it. Each entry is checked against one table of fields, which holds
 * the reader, the words for the error and the usual value. The checked values then go through
 * readMapSource, and the logo comes last because it is worked out from the finished source. The
 * first fault ends the reading, so one error is told at a time.
 */
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { anyRecord, map, number, oneOf, type Reader, text, wholeNumber } from '../../src/base/readers'
import { addressOfTile, type MapSource, readMapSource, tileAddress } from '../../src/shared/mapSource'
import { SetupError } from '../SetupError'
import { toPlane, world } from '../tiles/frame'
import { home } from '../world/home'

const fileName = 'maps.json'

/** Those of users begin at 1001, those of drawn maps end at 12. */
const firstId = 101

const marks = new Set(['{x}', '{y}', '{z}', '{serverpart}'])
const address = map(tileAddress, url =>
  url.startsWith('http') && url.match(/\{[^}]*\}/g)?.every(mark => marks.has(mark)) ? url : undefined,
)
const level = map(wholeNumber, zoom => (zoom >= 0 && zoom <= 24 ? zoom : undefined))

/** What a map in the file has: how each field is read, and what it has to be. Without a usual value it can't be left out. */
const fields: Record<string, { read: Reader<unknown>; is: string; usually?: unknown }> = {
  name: { read: text, is: 'the name that users see' },
  tileUrl: {
    read: address,
    is: 'the address of the tiles, beginning with "https://", with {x}, {y} and {z} in it and no other mark but {serverpart}',
  },
  coordinateType: { read: oneOf('wgs84', 'gcj02', 'bd09'), is: '"wgs84", "gcj02" or "bd09"' },
  sourcesNum: { read: text, is: 'whom to credit, as the map’s licence asks' },
  tileType: {
    read: oneOf(0, 2),
    is: '0 for a map, or 2 for roads and names to lie over pictures',
    usually: 0,
  },
  zoomMin: { read: level, is: 'a whole number from 0 to 24', usually: 3 },
  zoomMax: { read: level, is: 'a whole number from 0 to 24', usually: 18 },
  hostStart: { read: wholeNumber, is: 'the first number for {serverpart}', usually: 0 },
  hostEnd: { read: wholeNumber, is: 'the last number for {serverpart}', usually: 0 },
  tileSize: { read: map(number, oneOf(256, 512)), is: '256 or 512', usually: 256 },
}

/** The maps that whoever runs the server offers instead of the drawn ones; missing without such a file. */
export function readMapsFile(dataFolder: string): MapSource[] | undefined {
  const path = join(dataFolder, fileName)
  if (!existsSync(path)) return undefined
  // As it returns never, it can stand after ?? and the value before it counts as present from
  // there on.
  const wrong = (what: string): never => {
    throw new SetupError(`${path}: ${what}`)
  }
  const maps = parsed(readFileSync(path, 'utf8')) ?? wrong('this is no list of maps in JSON.')
  const sources = maps.map((entry, i) => {
    const described = anyRecord(entry) ?? wrong(`map ${i + 1} has to be written as {"name": …}.`)
    const which = `map ${i + 1}${text(described.name) ? ` ("${described.name}")` : ''}`
    // Unknown names are refused before any value is read. Otherwise a misspelt "zoommax" would go
    // unnoticed and the map would quietly get the usual 18.
    for (const name of Object.keys(described))
      if (!fields[name])
        wrong(`${which} has "${name}", but a map can only have ${Object.keys(fields).join(', ')}.`)
    // A null in the file counts as left out, because ?? passes over it as well, while a 0 is kept
    // and read.
    const values = Object.entries(fields).map(([name, { read, is, usually }]) => [
      name,
      read(described[name] ?? usually) ?? wrong(`in ${which}, "${name}" has to be ${is}.`),
    ])
    // Ids follow the order in the file: the first map gets 101, the second 102. Moving an entry
    // gives its id to another map, and 900 entries fit below 1001.
    const system = { id: firstId + i, type: 'raster', sourcesType: -1 }
    const source = readMapSource({ ...Object.fromEntries(values), ...system })!
    // Compared only after the usual values are in: a zoomMin of 19 without a zoomMax is refused,
    // as 19 is above 18. Equal zooms pass.
    if (source.zoomMin > source.zoomMax) wrong(`in ${which}, "zoomMin" is above "zoomMax".`)
    return { ...source, logo: tileOfHome(source) }
  })
  return sources.some(({ tileType }) => tileType === 0)
    ? sources
    : wrong('one map has to have the "tileType" 0.')
}

function parsed(json: string): unknown[] | undefined {
  try {
    const value = JSON.parse(json)
    return Array.isArray(value) ? value : undefined
  } catch {
    return undefined
  }
}

/** Stands beside the map's name where users choose. */
function tileOfHome(source: MapSource): string {
  // A map that ends at zoom 5 gets its logo from zoom 5, as it has no tiles at 12.
  const z = Math.min(12, source.zoomMax)
  const { x, y } = toPlane(home.lng, home.lat)
  // The share of the world's width times the number of tiles in a row: 0.8279 of the way at zoom
  // 12 is 0.8279 × 4096 = 3391.08, so column 3391.
  return addressOfTile(source, {
    z,
    x: Math.floor((x / world) * 2 ** z),
    y: Math.floor((y / world) * 2 ** z),
  })
}
