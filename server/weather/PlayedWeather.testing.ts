import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { dayMs, dayOf, hourMs, midnightOf } from '../../src/base/chinaTime'
import { type Wgs84, wgs84 } from '../../src/base/coordinates'

/** Calm spring weather at any hour, in the service's units. */
export const calm: Record<string, number | null> = {
  temperature_2m: 21.5,
  apparent_temperature: 20,
  dew_point_2m: 12,
  relative_humidity_2m: 60,
  cloud_cover: 10,
  precipitation_probability: 5,
  pressure_msl: 1014.2,
  wind_speed_10m: 10.8,
  wind_gusts_10m: 18,
  wind_direction_10m: 90,
  precipitation: 0,
  visibility: 24000,
  uv_index: 3,
  weather_code: 0,
  wave_height: 0.6,
  sea_surface_temperature: null,
  us_aqi: 42,
}
export const playedSeries = Object.keys(calm)

type Mood = 'well' | 'silent' | 'slow' | 'nonsense' | 'busy' | 'error'

/** Answers as the service of real weather does; a test changes single figures, or how it feels. */
export class PlayedWeather {
  mood: Mood = 'well'
  /** Only questions whose address has this in it meet that mood, such as "marine". */
  moodyPart = ''
  /** By hours since the first day's midnight, and where. */
  change: (hour: number, place: Wgs84) => Partial<typeof calm> = () => ({})
  /** Series that it leaves out. */
  without: string[] = []
  readonly questions: URL[] = []
  private readonly server = createServer(({ url }, answer) => void this.answer(url!, answer)).listen(0)

  constructor(
    public firstDay: string,
    private readonly now: () => number,
  ) {}

  get address() {
    return `http://localhost:${(this.server.address() as AddressInfo).port}`
  }

  /** As it was at first. */
  calmDown() {
    this.mood = 'well'
    this.moodyPart = ''
    this.change = () => ({})
    this.without = []
    this.questions.length = 0
  }

  close() {
    this.server.closeAllConnections()
    this.server.close()
  }

  private async answer(url: string, answer: ServerResponse) {
    const asked = new URL(url, 'http://localhost')
    this.questions.push(asked)
    const mood = url.includes(this.moodyPart) ? this.mood : 'well'
    if (mood === 'silent') return
    if (mood === 'slow') await new Promise(resolve => setTimeout(resolve, 3500))
    if (mood === 'nonsense') return answer.end('<html>')
    if (mood === 'error') return answer.end('{"error":true,"reason":"No data"}')
    if (mood === 'busy') return answer.writeHead(429).end('{"error":true}')
    answer.end(JSON.stringify({ hourly: this.hourly(asked.searchParams) }))
  }

  /** The same at once, for whoever may not hang on a busy machine. */
  reply(address: string): Response {
    const isWell = this.mood === 'well' || !address.includes(this.moodyPart)
    const { searchParams } = new URL(address)
    return Response.json(isWell ? { hourly: this.hourly(searchParams) } : { error: true })
  }

  private hourly(asked: URLSearchParams) {
    const from = asked.get('start_date') ?? dayOf(this.now() - Number(asked.get('past_days')) * dayMs)
    const to =
      asked.get('end_date') ?? dayOf(this.now() + (Number(asked.get('forecast_days') ?? 7) - 1) * dayMs)
    const time: number[] = []
    for (let at = midnightOf(from); at < midnightOf(to) + dayMs; at += hourMs) time.push(at / 1000)
    const names = asked
      .get('hourly')!
      .split(',')
      .filter(name => !this.without.includes(name))
    const place = wgs84(Number(asked.get('latitude')), Number(asked.get('longitude')))
    const figuresAt = (seconds: number) => ({
      ...calm,
      ...this.change((seconds * 1000 - midnightOf(this.firstDay)) / hourMs, place),
    })
    return { time, ...Object.fromEntries(names.map(name => [name, time.map(each => figuresAt(each)[name])])) }
  }
}
