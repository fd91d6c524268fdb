/*
 * Opens the app's pages as a user would and reduces what each shows to a warning, its texts and
 * the hours for which it sends somebody out. Every opener builds the page's own model, waits until
 * its data has settled and gives nothing when there is none. Otherwise it returns a function that
 * reads the clock anew at each call, so one opened page can be looked at again as time passes.
 * Windows, scores and times named in sentences all become stretches in milliseconds, joined with
 * the position and footing for which they hold.
 */
import { when } from 'mobx'
import { dayMs, dayOf, hourMs, hourOf, midnightOf } from '../../src/base/chinaTime'
import { convertCoordinates, type Wgs84 } from '../../src/base/coordinates'
import { type HourWindow, isOver } from '../../src/common/hourWindow'
import type { LoadState } from '../../src/common/loading/LoadState'
import type { PageLife } from '../../src/common/PageLife'
import { FishingIndexModel } from '../../src/fish/activity/FishingIndexModel'
import { type FishingMethod, indexNow } from '../../src/fish/activity/fishIndexData'
import { currentLocation } from '../../src/location/currentLocation'
import { type PlaceKind, placeKind } from '../../src/shared/placeKind'
import { isOpen, type Stretch } from '../../src/shared/sky/judgement'
import { warningToday } from '../../src/shared/sky/warnings'
import { TideDetailModel } from '../../src/tides/station/TideDetailModel'
import { tideDays } from '../../src/tides/station/tideDays'
import { WaterAreaModel } from '../../src/waters/area/WaterAreaModel'
import { weatherNow } from '../../src/waters/area/waterDetail'
import { isClosed } from '../../src/waters/closedTag'
import { PlaceModel } from '../../src/waters/PlaceModel'
import type { MapPlace } from '../../src/waters/place'
import { fetchSpotDetail, spotDetails } from '../../src/waters/spot/api'
import { withoutToday } from '../../src/waters/spot/spotDetail'
import { spotNow } from '../../src/waters/spot/spotNow'
import { WaterLevelModel } from '../../src/waters/stations/WaterLevelModel'
import { whyNoAdvice } from '../../src/waters/stations/waterLevel'
import { WeatherModel } from '../../src/weather/forecast/WeatherModel'

/** Where people stand: "outside" is on rocks, flats and boats, "shore" may be a harbour. */
export type Footing = 'shore' | 'outside' | 'river'

/** Where somebody is who looks at his phone. */
export interface Visit {
  name: string
  /**
   * In WGS 84; onMap and goTo convert it to GCJ-02 where the app expects that.
   */
  position: Wgs84
  /**
   * The index page replaces it when its advice is about another coast, and the tide page uses
   * footings of its own.
   */
  footing: Footing
  /** Where the usual spots are of which advice speaks there. */
  spots?: Footing
}

/** Hours, in milliseconds since 1970, for which a page sends somebody out. */
interface Hours {
  /**
   * Taken as now where the stretch has already begun, except for the days of the weather table,
   * which stay whole.
   */
  from: number
  until: number
  /** What the page says or shows. */
  words: string
}
/**
 * Place and footing go with each stretch because one page can send people to several: the tide
 * page has the shore for fishing and the flats for foraging.
 */
export interface Sent extends Hours, Pick<Visit, 'position' | 'footing'> {}

/** What a page shows at this moment. */
export interface Screen {
  title: string
  /** Which leads it. */
  warning: string
  /**
   * Kept whole, so that the hours found in them can be compared with the wording.
   */
  texts: string[]
  sent: Sent[]
}

/** Opens a page, and gives what it shows at any later moment; nothing without an answer. */
export type Open = (life: PageLife) => Promise<(() => Screen) | undefined>

/** What the phone has kept shows until the answer comes, or until there is none. */
const settled = (state: Pick<LoadState<unknown>, 'status' | 'since' | 'message'>) =>
  when(() => /loaded|failed/.test(state.status) && (!state.since || state.message !== undefined), {
    timeout: 60_000,
  })

/** Nobody is sent out for less. */
const worthGoing = 20

/**
 * Worked out at each call, so a page that is looked at after midnight counts its hours from the
 * new day.
 */
const today = () => midnightOf(dayOf(Date.now()))
/**
 * Hours count from today's midnight and may pass 24: 30 is 06:00 tomorrow. At 10:10 the hours 9 to
 * 12 become 10:10 to 12:00. A stretch that is already over would end before it begins, so the
 * callers leave those out.
 */
const hoursOf = (from: number, until: number, words: string): Hours => ({
  from: Math.max(Date.now(), today() + from * hourMs),
  until: today() + until * hourMs,
  words,
})

/**
 * A window without a start begins at midnight, and one without an end lasts until the next. No
 * list at all gives no stretches.
 */
const windowsAhead = (windows: readonly HourWindow[] = [], words = 'a window') =>
  windows
    .filter(window => !isOver(window, hourOf(Date.now())))
    .map(({ start = 0, end = 24 }) => hoursOf(start, end, words))

/**
 * A missing score counts as 0, and exactly 20 is not enough. At 10:10 the hour 9 is over and left
 * out, while the hour 10 stays and is cut to begin now.
 */
const scoresAhead = (scores: readonly { hour: number; score?: number }[]) =>
  scores
    .filter(({ hour, score = 0 }) => score > worthGoing && hour + 1 > hourOf(Date.now()))
    .map(({ hour, score }) => hoursOf(hour, hour + 1, `${score} points`))

/**
 * Such a score has no hour of its own, so it is taken to hold for the hour that begins now.
 */
const presentScore = (score = 0) =>
  score > worthGoing ? [{ from: Date.now(), until: Date.now() + hourMs, words: `${score} points now` }] : []

/** "首选18:00-20:00。厦门满潮05:42、18:10，涨尾退头口最好。明天首选06:00-09:00。" */
const hoursIn = (text: string) =>
  text
    .split('。')
    .flatMap(sentence => {
      // Applies to this sentence alone, which is why the text is split first. In the example
      // 18:00-20:00 stays 18 to 20, and tomorrow's 06:00-09:00 becomes 30 to 33.
      const later = sentence.startsWith('明天') ? 24 : 0
      // Takes the clocks up to the first other character, in the example 05:42 and 18:10. Below,
      // parseInt stops at the colon, so each stands for the full hour around it: 5 to 6 and 18 to
      // 19.
      const highWaters = /满潮([\d:、]+)/.exec(sentence)?.[1]?.split('、') ?? []
      return [
        ...[...sentence.matchAll(/(\d\d):00-(\d\d):00/g)].map(([, from, until]) =>
          hoursOf(later + Number(from), later + Number(until), text),
        ),
        ...highWaters.map(clock => hoursOf(Number.parseInt(clock, 10), Number.parseInt(clock, 10) + 1, text)),
      ]
    })
    .filter(({ until }) => until > Date.now())

/**
 * Asks for the present moment at each call; a page without dangers passes an empty list.
 */
const warned = (dangers: readonly Stretch[] = []) => warningToday(dangers, new Date())

/** 鱼情 of the user's own place. */
export const indexScreen =
  (visit: Visit, fishingType: FishingMethod, fishId: string): Open =>
  async life => {
    // The model is not told the visit's position. The visit only says where the hours hold, so it
    // has to be the place that goTo has published.
    const model = new FishingIndexModel(life)
    await settled(model.fishList)
    const [offered] = model.fishList.value ?? []
    if (!offered) return undefined
    // The first fish on offer lends its other fields, so a fish can be chosen by its id without
    // being looked up in the list. The choice has to be made before the index is awaited, or the
    // answer would be about another fish.
    model.commitFishSelection(fishingType, fishId, [{ ...offered, fishId }])
    await settled(model.index)
    const told = model.index.value
    if (!told) return undefined
    // Whoever is sent to another coast may choose a sheltered shore.
    const position = told.position ? convertCoordinates(told.position, 'wgs84') : visit.position
    // Advice for another coast is held to the footing of a shore, not to that of the place where
    // the user stands.
    const there = { position, footing: told.position ? ('shore' as const) : visit.footing }
    return () => {
      const { goldenWindowList, hourly, aiAdvice } = indexNow(told, model.dangers, new Date())
      const advice = aiAdvice?.fishingAdvice ?? ''
      const named = hoursIn(advice)
      // The spot named in the advice, up to the next comma or full stop, and for method l also the
      // one in the lure advice. Either may be missing.
      const spots = [
        /钓位选([^。，]*)/.exec(advice)?.[1],
        fishingType === 'l' && aiAdvice?.gearAdvice?.lure?.spot,
      ]
      // A harbour may be where the user stands while the usual spots are rocks; then the visit
      // names both, and the hours at the spots are held to the rocks.
      const usual = visit.spots ?? visit.footing
      // Spots out of the wind, ponds and reservoirs are left out, as the dangers of the usual
      // spots do not apply there. Each other spot is paired with every hour the advice names, and
      // without such hours it adds nothing.
      const toSpots = spots.flatMap(spot =>
        spot && !/避风|鱼塘和水库/.test(spot)
          ? named.map(hours => ({ ...hours, position, footing: usual, words: `${spot}: ${advice}` }))
          : [],
      )
      return {
        title: `鱼情${told.coast ?? ''}`,
        warning: warned(model.dangers),
        texts: [advice],
        sent: [
          ...[...windowsAhead(goldenWindowList), ...scoresAhead(hourly), ...named].map(each => ({
            ...each,
            ...there,
          })),
          ...toSpots,
        ],
      }
    }
  }

/** 天气 of the user's own place. */
export const weatherScreen =
  ({ position, footing }: Visit): Open =>
  async life => {
    const model = new WeatherModel(life)
    await settled(model.weather)
    const told = model.weather.value
    if (!told) return undefined
    return () => {
      // Asked anew at each call, so that dangers and days fit the present moment.
      const { dangers, forecastKeypoint, daily } = model.present(told)
      // Whoever sees no sign in the table books a boat.
      const fineDays = daily.slice(0, 5).filter(day => !day.dangers?.length)
      return {
        title: '天气',
        warning: warned(dangers),
        texts: [forecastKeypoint],
        sent: fineDays.map(({ date }) => ({
          from: date.getTime(),
          until: date.getTime() + dayMs,
          words: 'no danger in the table of days',
          position,
          footing,
        })),
      }
    }
  }

/**
 * The places of the map are in GCJ-02 and have ids of text, while a visit is in WGS 84 and the ids
 * here are mostly numbers.
 */
const onMap = (placeType: PlaceKind | number, id: string | number, { name, position }: Visit): MapPlace => ({
  id: String(id),
  placeType,
  name,
  position: convertCoordinates(position, 'gcj02'),
  source: 'search',
})

export const spotScreen =
  (id: number, visit: Visit): Open =>
  async life => {
    const place = onMap(placeKind.spot, id, visit)
    const load = (signal: AbortSignal) => fetchSpotDetail(place, signal)
    const model = new PlaceModel(life, place, {
      subject: place.id,
      load,
      known: spotDetails.known,
      withoutToday,
    })
    await settled(model.detail)
    const told = model.detail.value
    if (!told) return undefined
    return () => {
      // Both texts are searched for hours, since the suggestion of the weather can send somebody
      // out just as the advice can.
      const { advice, weather, figures } = spotNow(told, model.dangers, new Date())
      const texts = [advice?.aiAdvice ?? '', weather?.suggestion ?? '']
      return {
        title: '钓点',
        warning: warned(model.dangers),
        texts,
        sent: [
          ...windowsAhead(figures?.goldenWindows),
          ...texts.flatMap(hoursIn),
          ...presentScore(advice?.score),
        ].map(each => ({ ...each, ...visit })),
      }
    }
  }

export const waterScreen =
  (id: number, visit: Visit): Open =>
  async life => {
    const model = new WaterAreaModel(life, onMap(placeKind.water, id, visit)).water
    await settled(model.detail)
    const told = model.detail.value
    if (!told) return undefined
    return () => {
      // Without weather for now there are neither hours nor a score, and the page sends nobody.
      const { hourlyIndex = [], dayIndex } = weatherNow(told.weather, model.dangers, new Date()) ?? {}
      // The hour comes as text, and parseInt takes the number it begins with.
      const scores = hourlyIndex.map(({ hour, index }) => ({ hour: Number.parseInt(hour, 10), score: index }))
      return {
        title: '水域',
        warning: warned(model.dangers),
        texts: [],
        sent: [...scoresAhead(scores), ...presentScore(dayIndex)].map(each => ({ ...each, ...visit })),
      }
    }
  }

export const gaugeScreen =
  (id: number, visit: Visit): Open =>
  async life => {
    const model = new WaterLevelModel(life, onMap(placeKind.levelStation, id, visit)).station
    await settled(model.detail)
    const told = model.detail.value
    if (!told) return undefined
    return () => {
      const [from, until] = [Date.now(), Date.now() + hourMs]
      // This page names no hours, so showing where to stand counts as advice for the hour from
      // now. It takes all three: the place is not closed, there is no reason against advice, and
      // the shore is open for that whole hour.
      const isAdvised =
        !isClosed(told) &&
        !whyNoAdvice(told) &&
        isOpen(model.dangers, 'shore', new Date(from), new Date(until))
      return {
        title: '水位',
        warning: warned(model.dangers),
        texts: [],
        sent: isAdvised ? [{ ...visit, from, until, words: 'where to stand' }] : [],
      }
    }
  }

export const tideScreen =
  (stationNo: string, { position }: Visit): Open =>
  async life => {
    const model = new TideDetailModel(life, stationNo, undefined, tideDays(stationNo))
    await settled(model.tide)
    // The windows are read from the detail that the model derives, so that is checked here and not
    // the loaded tide.
    if (!model.detail) return undefined
    return () => {
      // Has to come before the detail and the assessment are read, so that both belong to the
      // moment of this call.
      model.lookAtClock()
      // The detail is read again at each call and may be missing by then; the page then shows no
      // windows.
      const { dangers, fishingWindows, foragingWindows } = model.detail ?? {}
      return {
        title: '潮汐',
        warning: warned(dangers),
        texts: [model.assessment],
        sent: [
          ...windowsAhead(fishingWindows).map(each => ({ ...each, position, footing: 'shore' as const })),
          ...windowsAhead(foragingWindows, '赶海').map(each => ({
            ...each,
            position,
            footing: 'outside' as const,
          })),
        ],
      }
    }
  }

/** The phone measures that the user is there. */
export const goTo = ({ position, name }: Visit) =>
  currentLocation.publish({
    wgs84: position,
    gcj02: convertCoordinates(position, 'gcj02'),
    city: name,
    isIpLocation: false,
    accuracy: 10,
    timestamp: Date.now(),
  })
