import { dayMs, hourMs, midnightOf } from '../../../src/base/chinaTime'
import { meanOf } from '../../../src/base/numbers'
import { type SkyPlace, usualTemperature } from './climate'

/** On still water. Unknown is what lies there in a usual year, while nobody tells how cold it has been. */
export type Ice = 'none' | 'thin' | 'thick' | 'rotting' | 'unknown'

/** Days before today of which somebody has to tell how cold they were. */
export const frostDays = 60

/** Days back to the autumn; of the earlier ones the usual temperature is good enough. */
const winter = 150

/** For each °C of frost in a day the square of the centimetres grows by so much; snow on the ice is allowed for. */
const growth = 4.8

/** Centimetres that melt for each °C above 0. */
const melting = 0.8

/** Centimetres that carry a group of people, if they are everywhere. */
const carries = 20

/** °C of daily means above 0, added up, after which ice has lost its hold, however thick it is. */
const softening = 5

/** Whether it is worth asking for the frost of the last weeks. */
export const mayHaveIce = (place: SkyPlace, day: string) =>
  [0, 20, 40, 60].some(ago => usualTemperature(place, new Date(midnightOf(day) - ago * dayMs)) < 3)

/** °C, from the coldest and the warmest hours; missing where nobody has told both. */
function meanTold(midnight: number, temperatureAt: (time: Date) => number | undefined): number | undefined {
  const known = [2, 14].flatMap(hour => temperatureAt(new Date(midnight + hour * hourMs)) ?? [])
  return known.length === 2 ? meanOf(known) : undefined
}

/**
 * Ice grows by the root of the frost that it has had, as it keeps the cold from the water, and thaws as it goes.
 * @param temperatureAt °C, as far as it is known
 */
export function iceOn(place: SkyPlace, day: string, temperatureAt: (time: Date) => number | undefined): Ice {
  if (!mayHaveIce(place, day)) return 'none'
  let [centimetres, thaw, told] = [0, 0, 0]
  for (let ago = winter; ago > 0; ago--) {
    const midnight = midnightOf(day) - ago * dayMs
    const toldMean = ago > frostDays ? undefined : meanTold(midnight, temperatureAt)
    if (toldMean !== undefined) told++
    const mean = toldMean ?? usualTemperature(place, new Date(midnight))
    centimetres =
      mean < 0 ? Math.sqrt(centimetres ** 2 - growth * mean) : Math.max(0, centimetres - melting * mean)
    thaw = centimetres === 0 ? 0 : Math.max(0, thaw + mean)
  }
  if (centimetres === 0) return 'none'
  if (told < frostDays * 0.9) return 'unknown'
  // Whoever goes out in the morning is still there on a warm afternoon.
  const today = Math.max(0, meanTold(midnightOf(day), temperatureAt) ?? 0)
  if (thaw + today > softening) return 'rotting'
  return centimetres < carries ? 'thin' : 'thick'
}
