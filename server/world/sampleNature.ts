import { LRUCache } from 'lru-cache'
import { dayMs, dayOf, midnightOf } from '../../src/base/chinaTime'
import type { NatureSource } from '../weather/nature'
import type { SkyHour } from './sky/Sky'
import { cellOf, skyAt } from './sky/sampleSky'
import { levelAt } from './stations/waterLevels'

/** So many days are foretold, today among them. */
const forecastDays = 15

/** Hours of a cell of the sky: pages ask for those of today and their neighbours again and again. */
const known = new LRUCache<string, SkyHour>({ max: 10_000 })

/** What the sample world makes up. */
export const sampleNature = (now: () => number): NatureSource => ({
  name: '示例数据',
  isMadeUp: true,

  async airAt(place, _, sea) {
    const cell = cellOf(place)
    const end = midnightOf(dayOf(now())) + forecastDays * dayMs
    const hourAt = (time: Date) => {
      if (time.getTime() >= end) return undefined
      const key = `${cell.lat},${cell.lng},${time.getTime()}`
      const found = known.get(key) ?? skyAt(place, time)
      known.set(key, found)
      return found
    }
    return { hourAt, knowsWaves: sea !== undefined }
  },
  levelAt,
})
