import { randomInt } from 'node:crypto'
import { placeKind } from '../../src/shared/placeKind'
import type { Database } from '../database'
import type { Place, Places } from '../places/places'
import { lakes, rivers } from '../world/geography/waters'

/** Letters that nobody sees or that turn the text round, but for the two that emoji are made with. */
const unseen = /(?![\u200D\uFE0F])[\p{DI}\p{Cc}\u2800]/gu

export const withoutUnseen = (name: string) => name.replace(unseen, '').trim()

/**
 * The same for names that look alike: whatever their blanks, their case, their width and their full stops. Empty where
 * nothing shows.
 */
export function nameKey(name: string): string {
  const key = name
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[\s\p{DI}\p{Cc}\u2800]/gu, '')
  return key.replace(/\p{P}/gu, '') || key
}

/** Whether readers would take somebody of this name for the app itself or its support. */
export const soundsOfficial = (name: string) =>
  /ostrelle|官方|客服/.test(nameKey(name).replace(/[^\p{L}\p{N}]/gu, ''))

/** Whether somebody else has a name that looks like this one. */
export const isNameTaken = (database: Database, name: string, userId = 0): boolean =>
  database.has('SELECT 1 FROM users WHERE name_key = ? AND id <> ?', nameKey(name), userId)

/** Below a shop, nobody but the shop speaks as "老船长渔具店". */
const businesses: readonly number[] = [placeKind.shop, placeKind.fishingGround]

/** Whether readers would take somebody of this name for the place itself. */
export function isNameOfPlace(name: string, places: Places): boolean {
  const key = nameKey(name)
  const isMeant = (place: Place) => {
    const known = nameKey(place.name)
    return key === known || (businesses.includes(place.kind) && known.length >= 4 && key.includes(known))
  }
  return places.all().some(isMeant) || [...lakes, ...rivers].some(water => nameKey(water.name) === key)
}

/** For a newcomer: four digits, and more when most of those are taken. */
export function freeName(database: Database): string {
  for (let end = 10_000; ; end *= 1.1) {
    const name = `钓友${randomInt(1000, Math.floor(end))}`
    if (!isNameTaken(database, name)) return name
  }
}
