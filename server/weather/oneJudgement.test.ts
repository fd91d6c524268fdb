/*
 * Asks a test server for pages as a phone does, and checks that no page recommends an hour that
 * another forbids for the same place. `phoneOf` turns each route into a question whose answer is a
 * function of the time, so that one answer can be looked at when it comes and again hours later.
 * `recommended` takes hours from windows and scores, `forbidden` takes them from the Chinese
 * warnings, and `contradictions` compares the two. Server and phone share the clock `now`, which
 * `setTime` has to set before anything is asked. The first tests use the weather that the test
 * server has by itself, the later ones that of a played service.
 */
import 'fake-indexeddb/auto'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { dayMs, dayOf, hourMs, hourOf, midnightOf, minuteMs } from '../../src/base/chinaTime'
import { convertCoordinates, type Position, type Wgs84, wgs84 } from '../../src/base/coordinates'
import { type HourWindow, isOver } from '../../src/common/hourWindow'
import { indexNow, readFishIndexData } from '../../src/fish/activity/fishIndexData'
import { latestDangers } from '../../src/location/latestDangers'
import { placeKind } from '../../src/shared/placeKind'
import type { Judged } from '../../src/shared/sky/judgement'
import { warningToday } from '../../src/shared/sky/warnings'
import { openPreferences } from '../../src/store/preferences'
import { memoryStorage } from '../../src/store/storage'
import { readTideDetail, tidesUnder } from '../../src/tides/station/tideDetail'
import { readWaterDetail, weatherNow } from '../../src/waters/area/waterDetail'
import { readSpotDetail } from '../../src/waters/spot/spotDetail'
import { spotNow } from '../../src/waters/spot/spotNow'
import { readLevelDetail } from '../../src/waters/stations/waterLevel'
import { judgedWeather, parseWeatherSnapshot } from '../../src/weather/forecast/weatherSnapshot'
import { startTestServer } from '../server.testing'
import { Dice } from '../world/dice'
import { lakes } from '../world/geography/waters'
import { type TideStation, tideStations } from '../world/tides/tideStations'
import { PlayedWeather, playedSeries } from './PlayedWeather.testing'

/** What a page says of today to somebody who looks at it. */
interface Page {
  /**
   * What a page lacks may stay in the list as undefined; `textsOf` drops it.
   */
  texts?: (string | undefined)[]
  /** Hours of the day, from the one to the other. */
  windows?: HourWindow[]
  /** Of fish that bite, by hour. */
  scores?: [hour: number, score: number | undefined][]
  /**
   * Nobody may fish there at all, so any recommended hour beside it is a contradiction, whatever
   * the weather.
   */
  isClosed?: boolean
  /** Whether its hours are for people on a reef or on flats, whom high waves concern. */
  isExposed?: boolean
  /** It speaks of another place: of the sea, to which whoever asks inland is sent. */
  coast?: string
}

/** An answer that a phone has, as its page shows it at this moment or hours later. */
type Answer = (now: Date) => Page[]

interface Place {
  name: string
  position: Wgs84
  /** The index is asked about it; else about one of the sea. */
  fish?: typeof crucian
  /**
   * Each call asks the server anew at the moment that `now` holds; the answer it gives can then be
   * read for later moments without asking again.
   */
  pages: (() => Promise<Answer>)[]
}

/**
 * The servers read this variable through `() => now`, the phone's code reads the faked `Date`.
 * `setTime` moves both together; if one moved alone, an answer would seem to come from another
 * hour than the one it is shown in.
 */
let now = 0
const setTime = (time: number) => {
  now = time
  vi.setSystemTime(time)
}
// Only `Date` is faked. Timers stay real, because requests to the server and to the played service
// have to go on while the clock stands still.
beforeAll(async () => {
  await openPreferences(memoryStorage())
  vi.useFakeTimers({ toFake: ['Date'] })
})

type Server = Awaited<ReturnType<typeof startTestServer>>

/** The pages of a phone, which asks this server. */
function phoneOf({ guest }: Pick<Server, 'guest'>) {
  /** What holds at a later moment of an answer that came just now. */
  function dangersOf(position: Position, told: Partial<Judged>) {
    // The moment of arrival is kept here, as `now` will have moved when the page is looked at
    // again. Dangers are learned at once but looked up only when a page is drawn, so what a page
    // opened later has learned can count for an earlier one too.
    const came = new Date(now)
    latestDangers.learn(position, told)
    return () => latestDangers.at(position, told, came)
  }

  return {
    // One answer gives two pages, as fishing and foraging have their own windows. Foragers walk on
    // the flats and are exposed everywhere, anglers only where the ground is a reef. The warning
    // stands on the first page alone, which is enough, since texts are compared with the pages of
    // the whole place.
    tides:
      ({ stationNo, position }: TideStation) =>
      async (): Promise<Answer> => {
        const told = readTideDetail((await guest.post('/v1/tides/getTidesDetail', { stationNo })).data)!
        const dangers = dangersOf(position, told)
        return now => {
          const { fishingWindows, foragingWindows } = tidesUnder(dangers(), dayOf(now), told)
          return [
            {
              texts: [warningToday(dangers(), now)],
              windows: fishingWindows,
              isExposed: told.ground === 'reef',
            },
            { windows: foragingWindows, isExposed: true },
          ]
        }
      },

    spot: (waterSpotId: number, position: Wgs84) => async (): Promise<Answer> => {
      const { data } = await guest.get('/v1/water/spotDetail', { waterSpotId })
      const told = readSpotDetail(data)!
      const dangers = dangersOf(position, told)
      return now => {
        const { tags, advice, weather, figures, ground } = spotNow(told, dangers(), now)
        return [
          {
            texts: [warningToday(dangers(), now), advice?.aiAdvice, weather?.suggestion],
            windows: figures?.goldenWindows,
            isClosed: tags.includes('禁钓'),
            isExposed: ground === 'reef',
          },
        ]
      }
    },

    water: (waterId: number, position: Wgs84) => async (): Promise<Answer> => {
      const told = readWaterDetail((await guest.get('/v1/water/detail', { waterId })).data)!
      const dangers = dangersOf(position, told)
      return now => {
        const weather = told.weather && weatherNow(told.weather, dangers(), now)
        // Hours come as text here; `parseInt` takes the leading digits, so "05:00" would count as
        // 5. Without weather there are no scores, and `recommended` then finds nothing.
        const scores = weather?.hourlyIndex.map(({ hour, index }): [number, number] => [
          Number.parseInt(hour, 10),
          index,
        ])
        return [
          {
            texts: [warningToday(dangers(), now), weather?.warning],
            scores,
            isClosed: told.tags.includes('禁钓'),
          },
        ]
      }
    },

    gauge: (code: number, position: Wgs84) => async (): Promise<Answer> => {
      const told = readLevelDetail((await guest.post('/v1/greatWater/detail', { code, dayType: 7 })).data)!
      const dangers = dangersOf(position, told)
      return now => [{ texts: [warningToday(dangers(), now)] }]
    },

    weather: (position: Wgs84) => async (): Promise<Answer> => {
      const { lat, lng: lon } = convertCoordinates(position, 'gcj02')
      const { code, data } = await guest.post('/v1/map/weather', { lat, lon })
      // Without weather there is no page, thus nothing that could contradict another one.
      if (code !== 100) return () => []
      const [came, { ground }] = [new Date(now), judgedWeather(data)]
      // Called only so that the other pages learn these dangers. The function it returns isn't
      // needed, since the parsed snapshot brings dangers of its own.
      dangersOf(position, judgedWeather(data))
      return now => {
        const { forecastKeypoint, dangers } = parseWeatherSnapshot({ data, place: position, time: came }, now)
        return [{ texts: [warningToday(dangers, now), forecastKeypoint], isExposed: ground === 'reef' }]
      }
    },

    index:
      (position: Wgs84, fish = seaBream) =>
      async (): Promise<Answer> => {
        const { lat, lng: lon } = convertCoordinates(position, 'gcj02')
        const asked = { lat, lon, ...fish }
        const { code, data } = await guest.post('/v1/map/indexData', asked)
        // A 404 counts as a place closed to fishing, which no other page may then praise. Any
        // other failure gives a page that says nothing.
        if (code !== 100) return () => [{ isClosed: code === 404 }]
        const told = readFishIndexData(data)!
        // The index may speak of another position than the one asked about; its dangers belong to
        // that one.
        const dangers = dangersOf(told.position ?? position, told)
        return now => {
          const { aiAdvice, goldenWindowList, hourly, ground } = indexNow(told, dangers(), now)
          return [
            {
              texts: [warningToday(dangers(), now), aiAdvice?.fishingAdvice],
              windows: goldenWindowList,
              scores: hourly.map(({ hour, score }) => [hour, score]),
              isExposed: ground === 'reef',
              coast: told.coast,
            },
          ]
        }
      },
  }
}

/**
 * What the index is asked about where a place names no fish of its own.
 */
const seaBream = { fishId: '301', fishingType: 'h' }
const crucian = { fishId: '101', fishingType: 't' }

/** Nobody is sent out for less. */
const worthGoing = 20

/** The hours of a day that a window has a part in. */
const hoursOf = ({ start = 0, end = 0 }: HourWindow) =>
  Array.from({ length: Math.ceil(end) - Math.floor(start) }, (_, i) => Math.floor(start) + i)

/** The hours of today for which a page sends people out, or calls the fish hungry. */
function recommended({ windows = [], scores = [] }: Page, now: Date): number[] {
  // A fraction of the hour counts here: at 10:30 it is 10.5, and the last filter keeps hour 10, as
  // 10 + 1 > 10.5, but drops hour 9. A window from 5.5 to 7.25 touches the hours 5, 6 and 7. A
  // score has to be above 20; one of exactly 20 recommends nothing, and a missing one counts as 0.
  const present = hourOf(now)
  const ahead = windows.filter(window => !isOver(window, present))
  return [
    ...ahead.flatMap(hoursOf),
    ...scores.flatMap(([hour, score = 0]) => (score > worthGoing ? hour : [])),
  ].filter(hour => hour + 1 > present)
}

/**
 * Matches either the start of a danger (`day`, `from`, `danger`) or an end (`lasts`, `next`,
 * `until`), so `danger` tells the two apart. A start without a clock time is "现在". An hour
 * followed by "停" is no end. A danger that isn't listed here goes unnoticed by `forbidden`, so new
 * wordings of warnings have to be added. `matchAll` works on a copy of the expression, which is
 * why one global constant can be shared.
 */
const told =
  /(现在|(?<day>明天|后天|\d+日)?(?:凌晨)?(?<from>\d+)点前后)又?(?<danger>有雷阵雨|风大浪急|能见度差|能见度又变差|浪又涨到2米|水情危险|阵风可达|浪高2米|有大雨|有暴雨，每|有暴风雪|酷寒|酷热)|(预计|至少)(?<lasts>持续)?到?(?<next>明天|后天|\d+日)?(?:凌晨)?(?<until>\d+)点(?:前后|以后)(?!停)/g

/** These concern boats, reefs and flats. */
const ofWaves = /阵风可达|浪高2米|浪又涨/

/** The hours of today that a text forbids to whoever stands there, as its reader understands it. */
function forbidden(text: string, now: Date, isExposed = false): number[] {
  // Example at 10:20: "现在风大浪急，15点前后有雷阵雨，预计18点以后才安全" opens spells at 10 and 15, and the end closes
  // both at 18, so 10 to 17 are forbidden. With "预计持续到18点前后" only the thunderstorm lasts until 18,
  // and the wind keeps its single hour 10.
  const present = Math.floor(hourOf(now))
  const spells: { from: number; until: number }[] = []
  let open: typeof spells = []
  for (const { groups = {} } of text.matchAll(told)) {
    const { day, from = present, danger, lasts, next, until = 0 } = groups
    if (danger) {
      // What begins on another day starts at 24, beyond the last hour of today, and so forbids
      // nothing.
      const start = day ? 24 : Number(from)
      // Until an end is read, a danger takes just the hour in which it begins.
      open.push({ from: start, until: start + 1 })
      // Each danger goes into `open`, even one that doesn't concern this reader; otherwise "持续到"
      // would lengthen the wrong one. Both lists hold the same object, so an end that is set later
      // through `open` also counts in `spells`.
      if (isExposed || !ofWaves.test(danger)) spells.push(open.at(-1)!)
    } else {
      // "才安全" ends all that was named before, "持续到" the last alone.
      for (const spell of lasts ? open.slice(-1) : open) spell.until = next ? 24 : Number(until)
      // An end is used up once: dangers named after it wait for the next one and leave the earlier
      // spells as they are.
      open = []
    }
  }
  // Cut off at midnight. A spell whose end isn't after its start has a negative length, which
  // becomes 0.
  return spells.flatMap(({ from, until }) =>
    Array.from({ length: Math.max(0, Math.min(24, until) - from) }, (_, i) => from + i),
  )
}

/** Whoever hears of a danger hears until when. */
const hasEnd = (text: string) => [...text.matchAll(told)].at(-1)?.groups?.danger === undefined

/**
 * Gives the answers in the order of the pages. Asking them all at once would leave open which page
 * learns its dangers first.
 */
const askAll = async ({ pages }: Place) => {
  const answers: Answer[] = []
  // In turn, as somebody opens them.
  for (const page of pages) answers.push(await page())
  return answers
}

/**
 * Several pages often carry the same warning; the set keeps one of each, so that a contradiction
 * isn't reported twice for one page.
 */
const textsOf = (pages: Page[]) =>
  [...new Set(pages.flatMap(({ texts = [] }) => texts.filter(text => text)))] as string[]

/**
 * Pages are compared only with those that speak of the same place. An index asked for inland may
 * answer for a coast, and a storm there says nothing against the lake at home; pages without a
 * coast form the group of the place itself.
 */
function contradictions(place: string, answers: Answer[], time = new Date(now)): string[] {
  const all = answers.flatMap(answer => answer(time))
  const coasts = new Set(all.map(({ coast }) => coast))
  return [...coasts].flatMap(coast =>
    contradictionsOf(
      coast ?? place,
      all.filter(page => page.coast === coast),
      time,
    ),
  )
}

function contradictionsOf(place: string, pages: Page[], time: Date): string[] {
  const texts = textsOf(pages)
  // `toISOString` writes UTC, so 8 hours are added to show the clock of China: 16:00 UTC becomes
  // 00:00 of the next day.
  const when = `${place}, ${new Date(time.getTime() + 8 * hourMs).toISOString().slice(0, 16)}`
  // Only pages that still recommend something at this time can contradict; a closed place without
  // them is in order.
  const praised = pages.filter(page => recommended(page, time).length > 0)
  const closed =
    pages.some(({ isClosed }) => isClosed) && praised.length > 0 ? [`${when}: closed and praised`] : []
  return [
    ...closed,
    ...texts.filter(text => !hasEnd(text)).map(text => `${when}: no end in "${text}"`),
    ...praised.flatMap(page => {
      const hours = new Set(recommended(page, time))
      // A text is read for whoever follows the recommending page, not for the page that prints it.
      // High waves therefore forbid hours on a reef page, but not on that of a river bank.
      return texts.flatMap(text => {
        const both = forbidden(text, time, page.isExposed).filter(hour => hours.has(hour))
        return both.length > 0 ? `${when}: ${both.join()} is recommended in spite of "${text}"` : []
      })
    }),
  ]
}

/** A place without a page of its own has weather and an index. */
const everywhere = (phone: ReturnType<typeof phoneOf>, position: Wgs84, fish?: typeof crucian) => [
  phone.weather(position),
  phone.index(position, fish),
]

/** `WHOLE_YEAR=1` looks at each day of 2027 that has some danger, which takes some minutes. */
const isWhole = process.env.WHOLE_YEAR !== undefined

async function sampleWorld() {
  const server = await startTestServer({ now: () => now, sampleWorld: false })
  const phone = phoneOf(server)
  const add = (kind: (typeof placeKind)['spot' | 'levelStation'], name: string, position: Wgs84) =>
    server.places.add({ kind, name, position, address: '', about: {} })
  const [reef, ferry] = [wgs84(24.4329, 118.0993), wgs84(24.6404, 117.6549)]
  const river = wgs84(45.7823, 126.6181)
  // About 1.9 km from the ferry, so it is near enough for `settingAt` whether or not the ferry
  // counts as lying on a water: the limits there are 30 km and 2 km.
  const gauge = wgs84(24.6302, 117.6702)
  const taihu = lakes.find(({ name }) => name === '太湖')!
  // Adding a spot or a gauge gives the number by which its page is asked for, so the places are
  // added to the server while this list is built.
  const walked: Place[] = [
    ...tideStations
      .filter(({ accuracy }) => isWhole || accuracy === 'measured')
      .map(station => ({ ...station, pages: [phone.tides(station)] })),
    { name: 'a reef', position: reef, pages: [phone.spot(add(placeKind.spot, '白城礁石', reef), reef)] },
    {
      name: 'a river with floods',
      position: ferry,
      fish: crucian,
      pages: [
        phone.spot(add(placeKind.spot, '浦南渡口', ferry), ferry),
        phone.gauge(add(placeKind.levelStation, '浦南水文站', gauge), gauge),
      ],
    },
    {
      name: 'the river of 哈尔滨',
      position: river,
      fish: crucian,
      pages: [phone.spot(add(placeKind.spot, '松花江冰场', river), river)],
    },
    {
      name: 'a lake with a season',
      position: taihu.center,
      fish: crucian,
      pages: [phone.water(taihu.id, taihu.center)],
    },
  ]
  // Weather and index come after the pages of the place itself, so these also ask when the others
  // have already learned its dangers.
  return {
    ...server,
    walked: walked.map(place => ({
      ...place,
      pages: [...place.pages, ...everywhere(phone, place.position, place.fish)],
    })),
  }
}

const start = Date.parse('2027-01-01T00:00+08:00')

test('no hour of a year is recommended by one page and forbidden by another, and no warning lacks its end', async () => {
  const { nature, walked, close } = await sampleWorld()
  // Each run draws other days and hours. The seed stands in the message of a failure; set as
  // `SEED`, it draws the same ones again.
  const seed = Number(process.env.SEED ?? Math.floor(performance.timeOrigin) % 1_000_000)
  const dice = new Dice(seed)
  const found: string[] = []
  for (const place of walked) {
    const days = Array.from({ length: 365 }, (_, day) => day)
    // Counts days with some danger for each place, not days looked at: calm ones are skipped
    // before it goes down.
    let left = isWhole ? 365 : 5
    for (const day of isWhole ? days : dice.shuffled(days)) {
      // Midnight first, since `nature.sky` takes today from the clock and the next line measures
      // the day from `now`.
      setTime(start + day * dayMs)
      // On a calm day no page has anything to forbid.
      const sky = await nature.sky(place.position)
      // Calm means that every danger begins more than 24 hours after this midnight. The lake is
      // looked at on calm days as well, because a closed water may not be praised in fine weather
      // either.
      const isCalm = sky!.dangersOn(dayOf(now)).every(({ from }) => from.getTime() > now + dayMs)
      if (isCalm && place.name !== 'a lake with a season') continue
      if (left-- === 0) break
      // Just after midnight a page speaks of every hour of the day, later of fewer and in other words.
      const hours = [...(isWhole ? [0] : []), dice.whole(0, 23)]
      for (const hour of hours) {
        setTime(start + day * dayMs + hour * hourMs + dice.whole(0, 59) * minuteMs)
        const answers = await askAll(place)
        found.push(...contradictions(place.name, answers))
        // The same answers without a network, until midnight.
        const later = now + dice.whole(1, 12) * hourMs
        // Hours are counted from 0 to 24 of one day, so a look after midnight would mix those of
        // two days.
        if (dayOf(later) === dayOf(now)) found.push(...contradictions(place.name, answers, new Date(later)))
      }
    }
  }
  await close()
  // At most 20 findings are shown, which keeps the message readable.
  expect(found.slice(0, 20), `SEED=${seed}`).toEqual([])
}, 3_600_000)

test.each([
  ['in the frost of 哈尔滨', wgs84(45.7823, 126.6181), '2027-01-01', crucian],
  ['in the heat of 厦门', wgs84(24.45, 118.067), '2027-07-01', seaBream],
])('%s most days have hours worth going for', async (_, position, first, fish) => {
  const { close, ...server } = await startTestServer({ now: () => now, sampleWorld: false })
  const ask = phoneOf(server).index(position, fish)
  let days = 0
  for (let day = 0; day < 31; day++) {
    setTime(Date.parse(`${first}T06:00+08:00`) + day * dayMs)
    const [page] = (await ask())(new Date(now))
    const { windows, scores } = page!
    // Windows and scores are tested apart, and each has to recommend an hour; together, one could
    // hide that the other is empty.
    const isWorthIt = [{ windows }, { scores }].every(part => recommended(part, new Date(now)).length > 0)
    if (isWorthIt) days++
  }
  await close()
  // At least 25 of the 31 days. Without this, an index that forbids everything would pass the test
  // for contradictions.
  expect(days).toBeGreaterThan(24)
})

const firstDay = '2027-07-18'
/**
 * Shared by all tests at 阳江. What one of them sets in `without`, `change` or `mood` would reach
 * the next, so each begins with `calmDown()`.
 */
const service = new PlayedWeather(firstDay, () => now)
afterAll(() => service.close())

/** Places at 阳江, where real weather is played, each with all its pages. */
async function yangjiang() {
  const server = await startTestServer({
    now: () => now,
    sampleWorld: false,
    weather: { address: service.address },
  })
  const phone = phoneOf(server)
  const station = tideStations.find(({ name }) => name === '闸坡')!
  const spotAt = (name: string, position: Wgs84): Place => {
    const id = server.places.add({ kind: placeKind.spot, name, position, address: '', about: {} })
    return { name, position, pages: [phone.spot(id, position), ...everywhere(phone, position)] }
  }
  const places: Place[] = [
    // The old map has land within 2 km here.
    spotAt('大角湾礁石', wgs84(21.567, 111.845)),
    spotAt('东平渔港外堤', wgs84(21.716, 112.22)),
    spotAt('阳江港内湾', wgs84(21.785, 111.92)),
    spotAt('漠阳江边', wgs84(21.95, 111.95)),
    { ...station, pages: [phone.tides(station), ...everywhere(phone, station.position)] },
  ]
  return { ...server, places }
}

const at = (day: number, clock: string) => Date.parse(`${firstDay}T${clock}:00+08:00`) + day * dayMs

/** Nights that freeze the skin, days on which people fish on the ice, and a blizzard from the second noon on. */
const frost = (hour: number) => {
  // 60 is 2 * 24 + 12 and 78 is 3 * 24 + 6, so the blizzard runs from a noon to the next morning
  // at six. It has to be asked for first, as it covers hours of day and night alike.
  if (hour >= 60 && hour < 78)
    return { temperature_2m: -12, precipitation: 1, visibility: 1600, wind_gusts_10m: 39, weather_code: 75 }
  const isNight = hour % 24 < 7 || hour % 24 >= 18
  return isNight ? { temperature_2m: -28, wind_speed_10m: 32, wind_gusts_10m: 48 } : { temperature_2m: -18 }
}

test('a winter in 哈尔滨 is the same on all pages, and by day people may fish on the ice', async () => {
  const winterDay = '2027-01-18'
  // A service of its own, so that the frost stays out of the shared one.
  const winter = new PlayedWeather(winterDay, () => now)
  winter.without = ['apparent_temperature']
  winter.change = frost
  const server = await startTestServer({
    now: () => now,
    sampleWorld: false,
    weather: { address: winter.address },
  })
  const phone = phoneOf(server)
  const river = wgs84(45.7823, 126.6181)
  const lake = lakes.find(({ name }) => name === '镜泊湖')!
  const about = { kind: placeKind.spot, name: '松花江冰场', position: river, address: '', about: {} }
  const places: Place[] = [
    {
      name: '松花江',
      position: river,
      pages: [phone.spot(server.places.add(about), river), ...everywhere(phone, river, crucian)],
    },
    {
      name: '镜泊湖',
      position: lake.center,
      pages: [phone.water(lake.id, lake.center), ...everywhere(phone, lake.center, crucian)],
    },
  ]
  const found: string[] = []
  const open = new Set<number>()
  // Steps of 5 hours don't divide a day, so the four days are looked at from different hours: 1,
  // 6, 11, 16, 21, then 2, 7 and so on.
  for (let hour = 1; hour < 96; hour += 5) {
    for (const place of places) {
      setTime(midnightOf(winterDay) + hour * hourMs)
      const answers = await askAll(place)
      for (const later of [0, 3, 8].map(hours => new Date(now + hours * hourMs))) {
        if (dayOf(later) !== dayOf(now)) continue
        found.push(...contradictions(place.name, answers, later))
        // Turns an hour of the day into one counted from the first midnight: 9 o'clock on the
        // third day becomes 48 + 9 = 57, which fits the numbers in `frost`.
        const midnight = (midnightOf(dayOf(later)) - midnightOf(winterDay)) / hourMs
        for (const page of answers.flatMap(answer => answer(later)))
          for (const each of recommended(page, later)) open.add(midnight + each)
      }
    }
  }
  winter.close()
  await server.close()
  expect(found.slice(0, 20)).toEqual([])
  const hours = [...open].sort((a, b) => a - b)
  // No page may recommend an hour of the night or of the blizzard, and yet each of the four days
  // needs some open hour, so forbidding everything wouldn't pass.
  expect(hours.filter(hour => hour % 24 < 7 || hour % 24 >= 18 || (hour >= 60 && hour < 78))).toEqual([])
  expect(new Set(hours.map(hour => Math.floor(hour / 24)))).toEqual(new Set([0, 1, 2, 3]))
}, 180_000)

/** What pages recommend on a calm morning, by place. */
async function recommendedIn(places: Place[]) {
  const found: string[] = []
  const hours: Record<string, number[]> = {}
  for (const place of places) {
    const answers = await askAll(place)
    found.push(...contradictions(place.name, answers))
    const pages = answers.flatMap(answer => answer(new Date(now)))
    // Without duplicates and in order of time, so that two runs can be compared as plain lists.
    hours[place.name] = [...new Set(pages.flatMap(page => recommended(page, new Date(now))))].sort(
      (a, b) => a - b,
    )
  }
  expect(found).toEqual([])
  return hours
}

/** Without these the air isn't known; for all others something stands in, or nobody needs them. */
const ofAir = [
  'temperature_2m',
  'relative_humidity_2m',
  'cloud_cover',
  'pressure_msl',
  'wind_speed_10m',
  'wind_direction_10m',
  'precipitation',
  'weather_code',
]
/**
 * Some tests make the weather service fail on purpose. The spy is set while the file loads, so it
 * also holds for the tests above.
 */
const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
afterAll(() => errors.mockRestore())

test('a figure that is missing takes hours only from those whom its danger would concern', async () => {
  const [river, reef] = ['漠阳江边', '大角湾礁石'] as const
  // The order matters: calm down, then change, then set the clock, and only then start a server,
  // which asks the service as it is by now.
  async function hoursWith(change: () => void) {
    service.calmDown()
    change()
    setTime(at(0, '05:10'))
    const { places, close } = await yangjiang()
    const hours = await recommendedIn(places.filter(({ name }) => name === river || name === reef))
    await close()
    return [hours[river], hours[reef]]
  }
  const usual = await hoursWith(() => {})
  // The baseline has to hold some hours, else "the same as usual" below would compare empty lists.
  for (const hours of usual) expect(hours!.length).toBeGreaterThan(2)
  for (const name of playedSeries) {
    // Without a figure of the air nobody is sent out; without wave heights the river keeps its
    // hours and the reef loses them; any other missing series changes nothing.
    const expected = ofAir.includes(name) ? [[], []] : name === 'wave_height' ? [usual[0], []] : usual
    expect(await hoursWith(() => (service.without = [name])), name).toEqual(expected)
  }
  // Where all waves are null, the place lies in a narrow bay.
  expect(await hoursWith(() => (service.change = () => ({ wave_height: null })))).toEqual(usual)
}, 180_000)

test.each(['busy', 'error', 'nonsense'] as const)(
  'when the question for the sea fails (%s), nobody is sent onto a reef, and every page there says why',
  async mood => {
    service.calmDown()
    service.mood = mood
    // Only the question for the waves fails; the air is still answered, so places away from the
    // open sea keep their hours.
    service.moodyPart = 'marine'
    setTime(at(0, '05:10'))
    const { places, close } = await yangjiang()
    const hours = await recommendedIn(places)
    expect([hours.大角湾礁石, hours.东平渔港外堤]).toEqual([[], []])
    expect([hours.漠阳江边, hours.阳江港内湾].every(open => open!.length > 0)).toBe(true)
    // Each answer for the reef is checked by itself, so the warning can't be missing on one and be
    // made up for by another.
    for (const answer of await askAll(places[0]!))
      expect(textsOf(answer(new Date(now))).join()).toMatch('浪高未知，不要下滩、上礁和出船')
    await close()
  },
)

test('of a day whose forecast ends early, or has a gap, the hours that are known stay', async () => {
  service.calmDown()
  setTime(at(0, '05:10'))
  for (const isUnknown of [(hour: number) => hour > 12, (hour: number) => hour === 7]) {
    // Hours are counted from the first midnight, so in the first case all that follows 12 o'clock
    // is unknown; in the second it is hour 7 alone, with known hours on both sides.
    service.change = hour => (isUnknown(hour) ? { temperature_2m: null, weather_code: null } : {})
    const { places, guest, close } = await yangjiang()
    const hours = Object.values(await recommendedIn(places)).flat()
    expect(hours.filter(isUnknown)).toEqual([])
    const { lat, lng: lon } = places[0]!.position
    const { data } = await guest.post('/v1/map/indexData', { lat, lon, fishId: '301', fishingType: 'h' })
    // The list keeps its 24 entries even where the air is unknown, so an hour can still be found
    // by its place in the day.
    expect(data.hourly).toHaveLength(24)
    expect(hours.length).toBeGreaterThan(0)
    await close()
  }
})
