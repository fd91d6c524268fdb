import { dayMs, dayOf, midnightOf } from '../../src/base/chinaTime'
import type { Wgs84 } from '../../src/base/coordinates'
import { type Period, periodInWords, type Season } from '../../src/shared/season'
import { addressAt } from '../world/geography/addresses'
import type { BanZone } from '../world/geography/banZones'
import { lakes } from '../world/geography/waters'
import type { Places } from './places'

/** Degrees of latitude, some 150 metres: of a spot only its mark is known. */
const reach = 0.00135

const circleAround = ({ lat, lng }: Wgs84): [lng: number, lat: number][] =>
  Array.from({ length: 25 }, (_, i) => {
    const angle = (i * Math.PI) / 12
    return [lng + (Math.cos(angle) * reach) / Math.cos((lat * Math.PI) / 180), lat + Math.sin(angle) * reach]
  })

/** Seasons come back each year: of a ban they tell what lies in the year ahead. Missing once it is over. */
function seasonOf({ from, until }: Period, today: string): Season | undefined {
  const yearAhead = dayOf(midnightOf(today) + 364 * dayMs)
  const [first, last] = [from > today ? from : today, until < yearAhead ? until : yearAhead]
  return first <= last ? `${first.slice(5)}/${last.slice(5)}` : undefined
}

/** What the operator forbids for a time, in the form of the zones that the law has closed. */
export function enteredBans(places: Places, now: number): BanZone[] {
  return places.bans().flatMap(({ id, ban }) => {
    const place = places.find(id)
    const lake = lakes.find(each => each.id === id)
    const season = seasonOf(ban, dayOf(now))
    const position = place?.position ?? lake?.center
    if (!season || !position) return []
    // The app tells zones apart by their names.
    const name = `${place?.name ?? lake?.name}（${periodInWords(ban)}禁钓）`
    const { province } = addressAt(position)
    const polygons = [lake?.rings ?? [circleAround(position)]]
    return [{ id, name, typeCode: 'municipal', province, season, polygons }]
  })
}
