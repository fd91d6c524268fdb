import { afterAll, expect, test } from 'vitest'
import { dayMs, dayOf, hourMs, hourOf, minuteMs } from '../../src/base/chinaTime'
import { convertCoordinates, type Wgs84, wgs84 } from '../../src/base/coordinates'
import { isOver } from '../../src/common/hourWindow'
import { placeKind } from '../../src/shared/placeKind'
import { warningToday } from '../../src/shared/sky/warnings'
import { readTideDetail } from '../../src/tides/station/tideDetail'
import { readWaterDetail } from '../../src/waters/area/waterDetail'
import { readSpotDetail } from '../../src/waters/spot/spotDetail'
import { adviceNow } from '../../src/waters/spot/weatherTexts'
import { readLevelDetail, warningAt } from '../../src/waters/stations/waterLevel'
import { startTestServer } from '../server.testing'
import { Dice } from '../world/dice'
import { lakes } from '../world/geography/waters'
import { tideStations } from '../world/tides/tideStations'

/** What one page says of today to somebody who looks at it now. */
interface Page {
  texts?: (string | undefined)[]
  /** Hours of the day, from the one to the other. */
  windows?: { start?: number; end?: number }[]
  /** Of fish that bite, by hour. */
  scores?: [hour: number, score: number][]
  isClosed?: boolean
}

let now = 0
const server = await startTestServer({ now: () => now, sampleWorld: false })
afterAll(() => server.close())
const { guest, places, nature } = server

const spotAt = (name: string, position: Wgs84) =>
  places.add({ kind: placeKind.spot, name, position, address: '', about: {} })
const [reef, ferry] = [wgs84(24.4329, 118.0993), wgs84(24.6404, 117.6549)]
const gauge = places.add({
  kind: placeKind.levelStation,
  name: '浦南水文站',
  position: wgs84(24.6302, 117.6702),
  address: '',
  about: {},
})
const taihu = lakes.find(({ name }) => name === '太湖')!

async function tidePage(stationNo: string): Promise<Page> {
  const tides = readTideDetail((await guest.post('/v1/tides/getTidesDetail', { stationNo })).data)!
  const warning = warningToday(tides.dangers, new Date(now))
  return { texts: [warning], windows: [...tides.fishingWindows, ...tides.foragingWindows] }
}

async function spotPage(waterSpotId: number): Promise<Page> {
  const { tags, advice, weather, figures } = readSpotDetail(
    (await guest.get('/v1/water/spotDetail', { waterSpotId })).data,
  )!
  return {
    texts: [advice?.aiAdvice, weather?.suggestion, weather && adviceNow(weather, new Date(now))],
    windows: figures?.goldenWindows,
    isClosed: tags.includes('禁钓'),
  }
}

async function waterPage(waterId: number): Promise<Page> {
  const { tags, weather } = readWaterDetail((await guest.get('/v1/water/detail', { waterId })).data)!
  const scores = weather?.hourlyIndex.map(({ hour, index }): [number, number] => [
    Number.parseInt(hour, 10),
    index,
  ])
  return { texts: [weather?.warning], scores, isClosed: tags.includes('禁钓') }
}

async function gaugePage(code: number): Promise<Page> {
  const level = readLevelDetail((await guest.post('/v1/greatWater/detail', { code, dayType: 7 })).data)!
  const warning = warningAt(level, new Date(now))
  return { texts: [warning && `现在${warning.title}，预计持续到${Math.floor(hourOf(now)) + 1}点前后`] }
}

async function weatherPage(place: object): Promise<Page> {
  return { texts: [(await guest.post('/v1/map/weather', place)).data.forecast_keypoint] }
}

async function indexPage(place: object): Promise<Page> {
  const asked = { ...place, fishId: '301', fishingType: 'h' }
  const { code, data } = await guest.post('/v1/map/indexData', asked)
  if (code === 404) return { isClosed: true }
  return {
    texts: [data.aiAdvice.fishingAdvice],
    windows: data.goldenWindowList.map(({ startHour: start, endHour: end }: Record<string, number>) => ({
      start,
      end,
    })),
    scores: data.hourly.map(({ hours, score }: { hours: string; score: number }) => [Number(hours), score]),
  }
}

interface Place {
  name: string
  position: Wgs84
  pages: (() => Promise<Page>)[]
}

const walked: Place[] = [
  ...tideStations.map(({ name, position, stationNo }) => ({
    name,
    position,
    pages: [() => tidePage(stationNo)],
  })),
  {
    name: 'a reef',
    position: reef,
    pages: [
      (
        (id: number) => () =>
          spotPage(id)
      )(spotAt('白城礁石', reef)),
    ],
  },
  {
    name: 'a river with floods',
    position: ferry,
    pages: [
      (
        (id: number) => () =>
          spotPage(id)
      )(spotAt('浦南渡口', ferry)),
      () => gaugePage(gauge),
    ],
  },
  { name: 'a lake with a season', position: taihu.center, pages: [() => waterPage(taihu.id)] },
]

/** Nobody is sent out for less. */
const worthGoing = 20

/** The hours of a day that a window has a part in. */
const hoursOf = ({ start = 0, end = 0 }: { start?: number; end?: number }) =>
  Array.from({ length: Math.ceil(end) - Math.floor(start) }, (_, i) => Math.floor(start) + i)

/** The hours of today for which a page sends people out, or calls the fish hungry. */
function recommended({ windows = [], scores = [] }: Page): number[] {
  const hour = hourOf(now)
  const ahead = windows.filter(window => !isOver(window, hour))
  return [
    ...ahead.flatMap(hoursOf),
    ...scores.flatMap(([hour, score]) => (score > worthGoing ? hour : [])),
  ].filter(each => each + 1 > hour)
}

const told =
  /(现在|(?<day>明天|后天)?(?<from>\d+)点前后)又?(?<danger>有雷阵雨|风大浪急|能见度差|水情危险|阵风可达|有大雨|有大雪)|(预计|至少)(?<lasts>持续)?到?(?<next>明天|后天|\d+日)?(?<until>\d+)点前后(?!停)/g

/** The hours of today that a text forbids to whoever stands there, as its reader understands it. */
function forbidden(text: string, isReef: boolean): number[] {
  const present = Math.floor(hourOf(now))
  const spells: { from: number; until: number }[] = []
  let open: typeof spells = []
  for (const { groups = {} } of text.matchAll(told)) {
    const { day, from = present, danger, lasts, next, until = 0 } = groups
    if (danger) {
      const start = day ? 24 : Number(from)
      open.push({ from: start, until: start + 1 })
      // Elsewhere this warns of the way to a reef.
      if (danger !== '阵风可达' || isReef) spells.push(open.at(-1)!)
    } else {
      // "才安全" ends all that was named before, "持续到" the last alone.
      for (const spell of lasts ? open.slice(-1) : open) spell.until = next ? 24 : Number(until)
      open = []
    }
  }
  return spells.flatMap(({ from, until }) =>
    Array.from({ length: Math.max(0, Math.min(24, until) - from) }, (_, i) => from + i),
  )
}

/** Whoever hears of a danger hears until when. */
const hasEnd = (text: string) => [...text.matchAll(told)].at(-1)?.groups?.danger === undefined

async function contradictions({ name, position, pages }: Place): Promise<string[]> {
  const { lat, lng: lon } = convertCoordinates(position, 'gcj02')
  const here = { lat, lon }
  const read = await Promise.all([weatherPage(here), indexPage(here), ...pages.map(page => page())])
  const texts = read.flatMap(page => page.texts ?? []).filter(text => text !== undefined)
  const hours = new Set(read.flatMap(recommended))
  const when = `${name}, ${new Date(now + 8 * hourMs).toISOString().slice(0, 16)}`
  const closed =
    read.some(({ isClosed }) => isClosed) && hours.size > 0 ? [`${when}: closed and praised`] : []
  return [
    ...closed,
    ...texts.filter(text => !hasEnd(text)).map(text => `${when}: no end in "${text}"`),
    ...texts.flatMap(text => {
      const both = forbidden(text, position === reef).filter(hour => hours.has(hour))
      return both.length > 0 ? `${when}: ${both.join()} is recommended in spite of "${text}"` : []
    }),
  ]
}

/** `WHOLE_YEAR=1` looks at each day of 2027 that has some danger, which takes a minute or two. */
const isWhole = process.env.WHOLE_YEAR !== undefined
const start = Date.parse('2027-01-01T00:00+08:00')

test('no hour of a year is recommended by one page and forbidden by another, and no warning lacks its end', async () => {
  const seed = Number(process.env.SEED ?? Date.now() % 1_000_000)
  const dice = new Dice(seed)
  const found: string[] = []
  for (const place of walked) {
    const days = Array.from({ length: 365 }, (_, day) => day)
    let left = isWhole ? 365 : 5
    for (const day of isWhole ? days : dice.shuffled(days)) {
      now = start + day * dayMs
      // On a calm day no page has anything to forbid.
      const sky = await nature.sky(place.position)
      const isCalm = sky!.dangersOn(dayOf(now)).every(({ from }) => from.getTime() > now + dayMs)
      if (isCalm && place.position !== taihu.center) continue
      if (left-- === 0) break
      // Just after midnight a page speaks of every hour of the day, later of fewer and in other words.
      const hours = [...(isWhole ? [0] : []), dice.whole(0, 23)]
      for (const hour of hours) {
        now = start + day * dayMs + hour * hourMs + dice.whole(0, 59) * minuteMs
        found.push(...(await contradictions(place)))
      }
    }
  }
  expect(found.slice(0, 20), `SEED=${seed}`).toEqual([])
}, 3_600_000)
