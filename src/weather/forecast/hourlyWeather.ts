/*
 * Turns the hourly section of an answer into a sorted list of hours, and finds the one nearest to
 * a moment. byMoment gathers the quantities by their time; each gathered entry is then read as
 * air.
 */
import { nearestIndex } from '../../base/numbers'
import { type LooseRecord, text } from '../../base/readers'
import { readTime } from '../../common/format'
import { trueNow } from '../../net/serverClock'
import { type Air, readAir } from '../../shared/sky/air'
import { feltTemperature } from '../../shared/sky/apparentTemperature'
import { byMoment } from './weatherSeries'

export interface HourlyWeather extends Air {
  time: Date
}

/** All hours of the answer, the earliest first. */
export function buildHourlyWeather(section: LooseRecord | undefined): HourlyWeather[] {
  return [...byMoment(section, entry => text(entry.datetime) ?? '')]
    .flatMap(([key, told]) => {
      // An entry without a readable time or air is dropped, so the list may have gaps and an index
      // is no count of hours. The computed felt temperature comes after the spread and replaces
      // one read from the entry.
      const time = readTime(key)
      const air = readAir.hourly(told)
      return time && air ? [{ ...air, apparentTemperature: feltTemperature(air), time }] : []
    })
    .sort((a, b) => a.time.getTime() - b.time.getTime())
}

/**
 * There is no limit to the distance: at 23:00 a list that ends at 16:00 still gives its last
 * index. The default is evaluated anew at each call.
 */
export function nearestHourIndex(hours: { time: Date }[], now = new Date(trueNow())): number {
  return nearestIndex(
    hours.map(({ time }) => time.getTime()),
    now.getTime(),
  )
}
