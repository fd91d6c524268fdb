import { LRUCache } from 'lru-cache'
import { dayMs, dayOf, hourMs, midnightOf, minuteMs } from '../../src/base/chinaTime'
import { type Wgs84, wgs84 } from '../../src/base/coordinates'
import { frostDays, mayHaveIce } from '../world/sky/ice'
import type { NatureSource } from './nature'
import { namesOf, readHours, services, skyHourOf, type ToldHours } from './openHours'

export interface WeatherService {
  /** Of a server of one's own; else the public ones are asked. */
  address?: string
  /** For who earns money with it. */
  key?: string
}

type Service = keyof typeof services

const paths: Record<Service, string> = {
  air: 'forecast',
  sea: 'marine',
  quality: 'air-quality',
  frost: 'forecast',
}
const publicHosts: Record<Service, string> = {
  air: 'api',
  sea: 'marine-api',
  quality: 'air-quality-api',
  frost: 'api',
}

/** The pressure matters by its change within a day, and rain for as long as rivers rise by it. */
const forecasts: Record<Service, object> = {
  air: { past_days: 3, forecast_days: 16 },
  sea: { past_days: 2, forecast_days: 16 },
  quality: { past_days: 2 },
  frost: { past_days: frostDays, forecast_days: 1 },
}

/** So many days later nobody can ask for a day any more. */
const oldest = 91

/** Milliseconds after which nobody waits for an answer any more. */
const longest = 30_000

/** Milliseconds that a page waits. An answer that takes longer is there for the next one. */
const patience = 3000

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds).unref())

/** How often a question is asked anew, and how soon after a failure. */
const fresh = hourMs
const afterFailure = 10 * minuteMs

/** From then on the last answer only warns, and after a day it is none any more. */
const old = 6 * hourMs
const lasting = dayMs

interface LastAnswer {
  /** Missing when there never was one. */
  hours?: ToldHours
  time: number
}

/** Places within some ten kilometres get one answer, as the service's own grid is no finer. */
const cellOf = ({ lat, lng }: Wgs84) => wgs84(Math.round(lat * 10) / 10, Math.round(lng * 10) / 10)

const hasWaves = (hours: ToldHours) => [...hours.values()].some(({ waves }) => waves !== undefined)

/** Real weather from Open-Meteo. It knows no gauges: an invented flood must not forbid a real day. */
export function openMeteo({ address, key }: WeatherService, now: () => number): NatureSource {
  const answers = new LRUCache<string, LastAnswer, () => Promise<ToldHours>>({
    max: 500,
    ttl: fresh,
    ttlResolution: 0,
    perf: { now },
    ignoreFetchAbort: true,
    async fetchMethod(_, last, { options, context: ask }) {
      try {
        return { hours: await ask(), time: now() }
      } catch (error) {
        console.error('Open-Meteo fails:', (error as Error).message)
        options.ttl = afterFailure
        return last ?? { time: now() }
      }
    },
  })

  async function lastAnswer(subject: string, context: () => Promise<ToldHours>, ttl: number) {
    const answer = await Promise.race([
      answers.fetch(subject, { context, ttl }),
      pause(patience).then(() => answers.peek(subject, { allowStale: true })),
    ])
    const age = answer && now() - answer.time
    return answer?.hours && age! < lasting ? { hours: answer.hours, isOld: age! >= old } : undefined
  }

  async function ask(service: Service, cell: Wgs84, days: object): Promise<ToldHours> {
    const host = `https://${key ? 'customer-' : ''}${publicHosts[service]}.open-meteo.com`
    const question = new URLSearchParams({
      latitude: String(cell.lat),
      longitude: String(cell.lng),
      hourly: namesOf(services[service]),
      ...days,
      timeformat: 'unixtime',
      timezone: 'Asia/Shanghai',
      ...(key && { apikey: key }),
    })
    const answer = await fetch(`${address ?? host}/v1/${paths[service]}?${question}`, {
      signal: AbortSignal.timeout(longest),
    })
    if (!answer.ok) throw new Error(`it answers with status ${answer.status}`)
    return readHours(await answer.json(), services[service])
  }

  return {
    name: 'Open-Meteo.com',
    isMadeUp: false,

    async airAt(place, day, coast) {
      const age = Math.round((midnightOf(dayOf(now())) - midnightOf(day)) / dayMs)
      if (age > oldest) return undefined
      const around = (days: number) => dayOf(midnightOf(day) + days * dayMs)
      const past = age > 1 && { start_date: around(-1), end_date: around(1) }
      const answerOf = (service: Service, { lat, lng } = cellOf(place)) =>
        lastAnswer(
          [service, lat, lng, past && day].join(),
          () => ask(service, wgs84(lat, lng), past || forecasts[service]),
          // So many days count as several calls.
          service === 'frost' ? dayMs : fresh,
        )
      const [air, sea, quality, frost] = await Promise.all([
        answerOf('air'),
        coast && answerOf('sea', coast),
        answerOf('quality'),
        !past && mayHaveIce(place, day) ? answerOf('frost') : undefined,
      ])
      // Without the air nobody knows the weather.
      if (!air) return undefined
      const told = [air, sea, quality].flatMap(answer => answer?.hours ?? [])
      // An answer without any waves is about a narrow bay; without an answer nobody knows.
      const isSheltered = !coast || (sea !== undefined && !hasWaves(sea.hours))
      return {
        hourAt: time => {
          const hours = told.map(each => each.get(time.getTime()))
          return skyHourOf(place, time, Object.assign({}, ...hours), isSheltered)
        },
        temperatureAt: time => frost?.hours.get(time.getTime())?.temperature,
        knowsWaves: sea !== undefined && hasWaves(sea.hours),
        isOld: air.isOld,
      }
    },

    levelAt: () => undefined,
  }
}
