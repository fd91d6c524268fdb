import 'fake-indexeddb/auto'
import { setMaxListeners } from 'node:events'
import { afterAll, expect, test, vi } from 'vitest'
import { clockOf, dayMs, dayOf, hourMs, midnightOf } from '../../src/base/chinaTime'
import { wgs84 } from '../../src/base/coordinates'
import { PageLife } from '../../src/common/PageLife'
import { haversineMeters } from '../../src/shared/distance'
import { placeKind } from '../../src/shared/placeKind'
import { startAppOnServer } from '../appOnServer.testing'
import { requestTo } from '../freshPhone.testing'
import { randomHistories } from '../histories.testing'
import { Dice } from '../world/dice'
import { isClosed } from '../world/geography/banZones'
import { districts } from '../world/geography/districts'
import { islands } from '../world/geography/islands'
import { allCoasts } from '../world/geography/land'
import { closestOn, metresToLine } from '../world/geography/outlines'
import { waterAt } from '../world/geography/waterAt'
import { lakes, rivers } from '../world/geography/waters'
import { tideStations } from '../world/tides/tideStations'
import { calm, PlayedWeather } from './PlayedWeather.testing'
import {
  gaugeScreen,
  goTo,
  indexScreen,
  type Open,
  type Screen,
  type Sent,
  spotScreen,
  tideScreen,
  type Visit,
  waterScreen,
  weatherScreen,
} from './screens.testing'

vi.mock('../../src/common/popups/dialogs', () => ({}))
vi.useFakeTimers({ toFake: ['Date'] })
// A page of ours has more than the ten that Node.js takes for a leak.
setMaxListeners(100)

let isOnline = true
const service = new PlayedWeather('2027-01-01', Date.now)
const server = await startAppOnServer({
  now: () => Date.now(),
  sampleWorld: false,
  weather: { address: service.address },
})
vi.spyOn(globalThis, 'fetch').mockImplementation(async (asked, request = {}) => {
  const address = String(asked)
  if (address.startsWith(service.address)) return service.reply(address)
  if (!isOnline) throw new TypeError('Failed to fetch')
  const { statusCode: status, headers, rawPayload } = await (await requestTo(server, address, request))()
  const date = new Date().toUTCString()
  return new Response(new Uint8Array(rawPayload), { status, headers: { ...(headers as object), date } })
})
vi.spyOn(console, 'error').mockImplementation(() => {})
afterAll(async () => {
  service.close()
  await server.close()
})

type Figures = Partial<typeof calm>

/** Figures that the weather has from one hour to another, counted from the first midnight. */
interface Spell {
  from: number
  until: number
  figures: Figures
  /** The hour from which forecasts have it. */
  foretold: number
}

/** What may happen within four days. */
function anyWeather(dice: Dice): Spell[] {
  const begin = dice.whole(0, 90)
  const foretold = begin - dice.whole(0, 90)
  const spell = (least: number, most: number, figures: Figures, first = begin): Spell => ({
    from: first,
    until: first + dice.whole(least, most),
    figures,
    foretold,
  })
  const storm = { wind_speed_10m: 70, wind_gusts_10m: 110, precipitation: 8, weather_code: 65 }
  const kinds = [
    // Its swell comes a day ahead, without wind, and stays.
    () => [
      spell(70, 100, { wave_height: dice.between(2.2, 3.5) }, begin - 24),
      spell(8, 20, { wave_height: 6, ...storm }),
    ],
    () => [spell(6, 40, { wave_height: dice.between(2.1, 3.8) })],
    () => [spell(3, 6, { weather_code: 95, precipitation: 6, wind_gusts_10m: 45 })],
    () => [spell(12, 36, { precipitation: dice.pick([2.5, 5, 9]), weather_code: 63 })],
    () => [spell(4, 12, { visibility: 300, weather_code: 45 })],
    () => [spell(4, 20, { wind_speed_10m: 30, wind_gusts_10m: dice.pick([45, 60]) })],
  ]
  return Array.from({ length: dice.whole(1, 3) }, () => dice.pick(kinds)()).flat()
}

/** By the plain figures of an hour, as somebody sees them who knows the water. */
function isDangerous(hour: number, { footing, position }: Sent): boolean {
  const at = (hour: number) => ({ ...calm, ...service.change(hour, position) }) as Record<string, number>
  const {
    weather_code: code,
    wind_gusts_10m: gusts,
    precipitation,
    visibility,
    wave_height: waves,
  } = at(hour)
  if (code! >= 95 || gusts! >= 50 || precipitation! >= 4 || visibility! < 1000) return true
  // Where the service never tells of waves, nobody may call the sea calm.
  if (footing === 'outside') return gusts! >= 40 || waves! >= 2 || service.moodyPart === 'marine'
  const fallen = Array.from({ length: 72 }, (_, i) => at(hour - i).precipitation ?? 0)
  return footing === 'river' && fallen.reduce((sum, each) => sum + each) >= 60
}

/** The first dangerous hour in what a page recommends. An hour at either end of a danger is left to the way of reckoning. */
function dangerIn(sent: Sent): string | undefined {
  const start = midnightOf(service.firstDay)
  const first = Math.floor((sent.from - start) / hourMs)
  for (let hour = first; start + hour * hourMs < sent.until; hour++) {
    if ([-1, 0, 1].every(aside => isDangerous(hour + aside, sent)))
      return `${timeText(start + hour * hourMs)} ${sent.footing} ${JSON.stringify(service.change(hour, sent.position))}`
  }
  return undefined
}

const timeText = (time: number) => `${dayOf(time).slice(5)} ${clockOf(new Date(time))}`

interface Place extends Visit {
  pages: Open[]
}

/** By their ids, each with the way to fish for it. */
const seaFish = { 301: 'h', 307: 'h', 309: 'l', 311: 'h' } as const
const freshwaterFish = { 101: 't', 201: 'l' } as const
type Fish = typeof seaFish | typeof freshwaterFish

function placeAt(dice: Dice, visit: Visit, fish: Fish, ...pages: Open[]): Place {
  const [fishId, method] = dice.pick(Object.entries(fish))
  return { ...visit, pages: [weatherScreen(visit), indexScreen(visit, method, fishId), ...pages] }
}

const added = (kind: (typeof placeKind)['spot' | 'levelStation'], { name, position }: Visit) =>
  server.places.add({ kind, name, position, address: '', about: {} })

/** A harbour, or a rock off an island. */
function anyShore(dice: Dice): Place {
  if (dice.happens(0.5)) {
    const { name, position, stationNo } = dice.pick(tideStations)
    const harbour = { name, position, footing: 'shore', spots: 'outside' } as const
    return placeAt(dice, harbour, seaFish, tideScreen(stationNo, harbour))
  }
  const [name, lng, lat] = dice.pick(islands)
  const position = closestOn(allCoasts(), wgs84(lat, lng))
  const rock = { name: `${name}礁石`, position, footing: 'outside' } as const
  return placeAt(dice, rock, seaFish, spotScreen(added(placeKind.spot, rock), rock))
}

const named = <W extends { name: string }>(waters: readonly W[]) => waters.filter(({ name }) => name)

function anyWater(dice: Dice): Place {
  if (dice.happens(0.3)) {
    const { id, name, center: position } = dice.pick(named(lakes))
    const lake = { name, position, footing: 'shore' } as const
    return placeAt(dice, lake, freshwaterFish, waterScreen(id, lake))
  }
  // Some run through a reservoir there.
  const flowing = named(rivers).filter(({ center }) => 'line' in waterAt(center)!)
  const { id, name, center: position } = dice.pick(flowing)
  const bank = { name: `${name}边`, position, footing: 'river' } as const
  const pages = [
    spotScreen(added(placeKind.spot, bank), bank),
    gaugeScreen(added(placeKind.levelStation, bank), bank),
  ]
  return placeAt(dice, bank, freshwaterFish, waterScreen(id, bank), ...pages)
}

/** Metres that people live from the water to which they go. */
const farthest = 80_000

/** Metres within which both have the same forecast. */
const nearby = 20_000

/** Metres to a river at which whoever looks for a spot may end up. */
const byRiver = 25_000

/** In a town he asks before he sets out. */
function townNear(dice: Dice, { position: goal }: Visit, fish: Fish): Place[] {
  const towns = districts.filter(({ position }) => haversineMeters(position, goal) < farthest)
  if (towns.length === 0) return []
  const { name, position } = dice.pick(towns)
  const isRiverNear = named(rivers).some(({ line }) => metresToLine(position, line, byRiver) < byRiver)
  const spots = fish === seaFish ? 'outside' : isRiverNear ? 'river' : 'shore'
  return [placeAt(dice, { name, position, footing: 'shore', spots }, fish)]
}

const { timeout, play } = randomHistories(4)

test(
  'whatever the weather, no page sends anybody into danger, or is silent about it',
  async () => {
    const seen = { online: 0, kept: 0 }
    await play(seed => {
      const dice = new Dice(seed)
      const story: string[] = []
      const found: string[] = []
      const heard = new Map<Place, number>()
      /** The time of the forecast that holds. */
      let latest = 0

      async function look(place: Place) {
        if (isOnline) heard.set(place, Date.now())
        // Whoever has no network goes by what his phone has heard last, there or in the town nearby.
        const around = [...heard].filter(
          ([{ position }]) => haversineMeters(position, place.position) < nearby,
        )
        latest = Math.max(0, ...around.map(([, time]) => time))
        goTo(place)
        const lives = place.pages.map(() => new PageLife())
        const opened = await Promise.all(place.pages.map((open, i) => open(lives[i]!)))
        for (const screen of opened.flatMap(show => show?.() ?? [])) check(place, screen)
        for (const life of lives) life.end()
      }

      function check(place: Place, { title, warning, texts, sent }: Screen) {
        const how = isOnline ? 'online' : 'kept'
        seen[how] += sent.length
        const shown = `${timeText(Date.now())} ${place.name} ${how} ${title}: ${[warning, ...texts].join(' | ')}`
        story.push(shown)
        const here = dangerIn({ ...place, from: Date.now(), until: Date.now() + 1, words: '' })
        // Where nobody may fish, nobody needs a warning.
        if (here && !warning && !isClosed(place.position, dayOf(Date.now())))
          found.push(`${shown}\n  nothing warns of ${here}`)
        for (const hours of sent) {
          const danger = dangerIn(hours)
          if (danger)
            found.push(`${shown}\n  ${hours.words} from ${timeText(hours.from)} on, in spite of ${danger}`)
        }
      }

      async function live() {
        // Whatever server and phone still know of another history is over.
        service.firstDay = dayOf(midnightOf('2027-01-05') + seed * 40 * dayMs)
        const start = midnightOf(service.firstDay)
        const spells = anyWeather(dice)
        service.change = hour => {
          const isTold = ({ from, until, foretold }: Spell) =>
            start + foretold * hourMs <= latest && from <= hour && hour < until
          return Object.assign({}, ...spells.filter(isTold).map(({ figures }) => figures))
        }
        service.mood = 'error'
        service.moodyPart = dice.pick(['nothing', 'nothing', 'nothing', 'marine', 'air-quality'])
        story.push(
          `${service.firstDay}, ${service.moodyPart} fails`,
          ...spells.map(each => JSON.stringify(each)),
        )
        vi.setSystemTime(start)
        await server.newPhone()
        const isSea = dice.happens(0.7)
        const goal = isSea ? anyShore(dice) : anyWater(dice)
        const places = [goal, ...townNear(dice, goal, isSea ? seaFish : freshwaterFish)]
        for (let day = 0; day < 4; day++) {
          for (const hour of [5, 12, 20]) {
            vi.setSystemTime(start + day * dayMs + hour * hourMs)
            isOnline = dice.happens(0.6)
            await look(dice.pick(places))
          }
        }
        expect(found.slice(0, 3)).toEqual([])
      }
      return { story, play: live }
    })
    expect(Math.min(seen.online, seen.kept)).toBeGreaterThan(10)
  },
  timeout,
)
