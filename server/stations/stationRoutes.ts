/*
 * Answers for quality stations with their latest values and a curve, and for gauges with a detail
 * page and their neighbours on the same river. The handlers first find the station by its number
 * and kind, then ask for values at times reckoned back from the latest measuring or reading. Those
 * times run from oldest to newest, and everything that follows, such as the difference to the day
 * before, relies on that order.
 */
import { dayMs, dayOf } from '../../src/base/chinaTime'
import { meanOf, rounded } from '../../src/base/numbers'
import { type PlaceKind, placeKind } from '../../src/shared/placeKind'
import { latLon, refuse, seconds } from '../answers'
import type { ServerParts } from '../api'
import type { Params } from '../params'
import { iceAt } from '../world/bite/biteAdvice'
import { addressAt } from '../world/geography/addresses'
import { closingTags } from '../world/geography/banZones'
import { measuringMs } from '../world/stations/rainfall'
import { isReservoir, lastReading, riverOf } from '../world/stations/waterLevels'
import { basinOf, lastMeasuring, measure } from '../world/stations/waterQuality'

/** Stations that measure how clean a water is, and gauges that tell how high it stands. */
export function stationRoutes({ api, places, nature }: ServerParts) {
  // Number and kind must both fit, so a quality station asked for as a gauge is refused. Handlers
  // use the result without a check of their own.
  const stationIn = (params: Params, name: string, kind: PlaceKind) =>
    places.find(params.whole(name), kind) ?? refuse('站点不存在')

  api.get('/v1/water/waterQualityDetail', ({ params, now }) => {
    const station = stationIn(params, 'id', placeKind.qualityStation)
    const time = lastMeasuring(now)
    const measured = measure(station, time)
    return {
      id: String(station.id),
      name: station.name,
      province: addressAt(station.position).province,
      basin: basinOf(station.name) ?? '',
      source: madeUp,
      waterQualityRecord: measured && { detectionTime: seconds(time), ...measured },
    }
  })

  api.get('/v1/water/waterQualityRecordList', ({ params, now }) => {
    const station = stationIn(params, 'id', placeKind.qualityStation)
    const days = daysIn(params)
    // One a day is enough for a year.
    const step = days === 365 ? dayMs : measuringMs
    // The curve starts from the same latest time as the detail, so both end with the same value.
    // Times without a measurement are left out, which can make the list shorter.
    return timesUntil(lastMeasuring(now), days, step).flatMap(time => {
      const measured = measure(station, time)
      return measured ? [{ detectionTime: seconds(time), ...measured }] : []
    })
  })

  api.post('/v1/greatWater/detail', async ({ params, now }) => {
    const { name, position } = stationIn(params, 'code', placeKind.levelStation)
    const latest = lastReading(now)
    const times = timesUntil(latest, daysIn(params), dayMs)
    const [levels, sky] = await Promise.all([nature.levels(name, times), nature.sky(position)])
    // Levels are matched to times by their index. Only undefined counts as missing, so a level of
    // 0 stays.
    const readings = times.flatMap((time, i) => {
      const level = levels[i]
      return level === undefined ? [] : [{ level, time }]
    })
    const { city, district } = addressAt(position)
    // Without a sky there are no dangers to spread and mayHaveRisen is false. A place whose city
    // and district have the same name is named once.
    return {
      name,
      addv: city === district ? city : `${city}${district}`,
      hnnm: riverOf(name) ?? '',
      source: madeUp,
      tags: closingTags(position, dayOf(now)),
      ...sky?.tellDangers(dayOf(now)),
      ...latLon(position),
      ...figuresOf(readings.map(({ level }) => level)),
      tm: readings.length > 0 ? seconds(latest) : null,
      mayHaveRisen: sky !== undefined && sky.rainSince(latest, now) >= showsAtGauge,
      ice: sky && iceAt(sky, dayOf(now)),
      typeCode: isReservoir(name) ? 2 : 1,
      recordList: readings.map(({ level, time }) => ({
        [isReservoir(name) ? 'rz' : 'z']: level,
        tm: seconds(time),
      })),
    }
  })

  api.get('/v1/greatWater/riverBasin', ({ params }) => {
    const station = stationIn(params, 'code', placeKind.levelStation)
    const river = riverOf(station.name)
    return places
      .ofKind(placeKind.levelStation)
      .filter(({ id, name }) => river && id !== station.id && riverOf(name) === river)
      .map(({ id, name }) => ({ code: String(id), name }))
  })
}

/** Millimetres after which a level of this morning says little; less falls on every other summer's day. */
const showsAtGauge = 20

/** No service outside tells of these stations. */
const madeUp = '示例数据'

/**
 * Anything but 30 and 365 becomes 7, so nobody can ask for a list of any length he likes.
 */
const daysIn = (params: Params) => [30, 365].find(days => days === params.whole('dayType')) ?? 7

/** Oldest first. */
function timesUntil(latest: number, days: number, step: number): number[] {
  const count = Math.round((days * dayMs) / step)
  // For 7 days in steps of one day, the first time is 6 days before the latest and the last is the
  // latest itself.
  return Array.from({ length: count }, (_, i) => latest - (count - 1 - i) * step)
}

function figuresOf(levels: number[]) {
  // A difference needs two readings; with fewer, all figures are left out. Levels of 3.1, 3.4 and
  // 3.2 give a currentHigh of 3.2, a currentDiffHigh of -0.2 and a maxHigh of 3.4.
  const [last, before] = [levels.at(-1), levels.at(-2)]
  if (last === undefined || before === undefined) return {}
  return {
    currentHigh: last,
    currentDiffHigh: rounded(last - before),
    avgHigh: rounded(meanOf(levels)),
    maxHigh: Math.max(...levels),
    minHigh: Math.min(...levels),
  }
}
