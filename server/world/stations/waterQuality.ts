/*
 * Invents what the water stations report every four hours. A station's name finds its dry-day
 * figures, which are then shifted by slow noise, the hour, the water's temperature and the rain
 * still running off. The results become text, with marks for what is missing, and the class of the
 * water is judged from that same text.
 */
import { hourMs, hourOf } from '../../../src/base/chinaTime'
import type { Wgs84 } from '../../../src/base/coordinates'
import { Dice } from '../dice'
import { noise } from '../sky/noise'
import { skyAt } from '../sky/sampleSky'
import { measuringMs, runoff } from './rainfall'
import { waterClass } from './waterStandard'

/** What instruments tell on a dry day. */
type Usual = [
  ph: number,
  /** μS/cm */
  conductivity: number,
  /** NTU */
  turbid: number,
  /** mg/L, as are the next two, and nitrogen. */
  permanganate: number,
  ammoniaNitrogen: number,
  phosphorus: number,
  nitrogen?: number,
  /** μg/L */
  chlorophyll?: number,
]

/**
 * Keyed by the station's name. The figures go by position, so their order must match `Usual`.
 * Entries of kind 'river' stop after phosphorus, which is how `valuesAt` knows to leave out
 * nitrogen and algae.
 */
const waters: Record<string, { basin: string; kind: 'river' | 'lake'; usual: Usual }> = {
  筼筜湖导流堤站: { basin: '筼筜湖', kind: 'lake', usual: [8.0, 42000, 7, 3.1, 0.38, 0.07, 1.15, 14] },
  杏林湾园博苑站: { basin: '后溪', kind: 'lake', usual: [8.1, 1850, 12, 4.9, 0.42, 0.076, 1.25, 26] },
  九龙江江东桥站: { basin: '九龙江', kind: 'river', usual: [7.3, 165, 14, 2.6, 0.28, 0.11] },
  九龙江口鸡屿站: { basin: '九龙江', kind: 'river', usual: [7.9, 31000, 18, 1.9, 0.18, 0.06] },
  同安湾口站: { basin: '同安湾', kind: 'river', usual: [8.1, 44500, 9, 1.4, 0.09, 0.035] },
  坂头水库站: { basin: '后溪', kind: 'lake', usual: [7.4, 88, 4, 1.8, 0.07, 0.017, 0.42, 9] },
  汀溪水库站: { basin: '同安西溪', kind: 'lake', usual: [7.3, 72, 3, 1.5, 0.05, 0.014, 0.36, 8] },
  湖边水库站: { basin: '湖边水库', kind: 'lake', usual: [7.7, 240, 6, 3.2, 0.16, 0.036, 0.82, 12] },
}

export const basinOf = (station: string) => waters[station]?.basin

/** As finely as the instruments tell. */
const decimals = {
  temperature: 1,
  ph: 2,
  oxygen: 2,
  conductivity: 1,
  turbid: 1,
  permanganate: 2,
  ammoniaNitrogen: 3,
  phosphorus: 3,
  nitrogen: 2,
  chlorophyll: 3,
  algaeDensity: 0,
}
type Indicator = keyof typeof decimals

/**
 * At 10:30 in China it is 02:30 UTC, which goes down to 00:00 UTC, or 08:00 in China.
 */
export const lastMeasuring = (now: number) => Math.floor(now / measuringMs) * measuringMs

/**
 * `name` must match a key of `waters`. `id` shifts the noise and enters the dice, so another id
 * means other figures for the same times.
 */
interface Station {
  id: number
  name: string
  position: Wgs84
}

/** One measurement; `time` is one of the six that a day has. Missing where nothing measures. */
export function measure(station: Station, time: number) {
  const water = waters[station.name]
  if (!water) return undefined
  const values = valuesAt(station, water.usual, time)
  // The order of `decimals` matters: the index goes to `isMissed`, which spares index 0, the
  // temperature.
  const told = Object.entries(decimals).map(([key, digits], i) => {
    const value = values[key as Indicator]
    // Rivers are not judged by what makes lakes turn green.
    if (value === undefined) return [key, '*']
    return [key, isMissed(station, time, i) ? '--' : value.toFixed(digits)]
  })
  const figures = Object.fromEntries(told) as Record<Indicator, string>
  // '*' and '--' become NaN and drop out, as would a zero; `waterClass` lets a missing value count
  // as class 1. Judging the rounded text keeps class and figures in step: phosphorus of 0.0254 in
  // a lake is told as 0.025 and stays in class 2.
  const judged = Object.fromEntries(
    told.flatMap(([key, text]) => (Number(text) ? [[key, Number(text)]] : [])),
  )
  return {
    ...figures,
    quality: String(waterClass(judged, water.kind)),
    siteStatus: Object.values(figures).includes('--') ? '维护' : '正常',
  }
}

/**
 * Gives numbers in the units of `Usual`, except chlorophyll, which is turned into mg/L. Indicators
 * that don't apply are left out, not set to zero.
 */
function valuesAt({ id, position }: Station, usual: Usual, time: number): Partial<Record<Indicator, number>> {
  const [ph, conductivity, turbid, permanganate, ammoniaNitrogen, phosphorus, nitrogen, chlorophyll] = usual
  const hours = time / hourMs
  const wander = (seed: number, days: number) => noise(hours / 24 / days, id * 7.3, 0, seed)
  // The station's own position stands for its whole basin. With a fall of 1.5 days, `runoff` looks
  // back over six days, or 36 periods.
  const rain = runoff(position, time, { rise: 0.2, fall: 1.5 })
  const temperature = skyAt(position, new Date(time)).waterTemperature
  // Plants give off oxygen by day and take it back at night.
  const daylight = Math.sin(((hourOf(time) - 10) / 12) * Math.PI)
  // 1 at 23 °C, and never below 0.3, which is reached at 10.4 °C, so some algae remain in the
  // cold.
  const warmth = Math.max(0.3, (temperature - 5) / 18)
  const green = (chlorophyll ?? 0) * warmth * (1 + 0.25 * wander(1, 5) + 0.08 * daylight)
  const saturated = 468 / (31.6 + temperature)
  // Rain dilutes and stirs up: 10 mm on its way makes the water 1.9 times as turbid before noise.
  // Its pull on pH, oxygen and conductivity is capped, for conductivity at 35% from 87.5 mm on, so
  // that a downpour can't push them to absurd values.
  const always = {
    temperature,
    ph: ph + 0.1 * daylight + 0.12 * wander(2, 3) - Math.min(0.3, rain * 0.004),
    oxygen: saturated * (0.93 + 0.05 * daylight + 0.04 * wander(3, 2) - Math.min(0.12, rain * 0.002)),
    conductivity: conductivity * (1 + 0.04 * wander(4, 3) - Math.min(0.35, rain * 0.004)),
    turbid: turbid * (1 + 0.2 * wander(5, 2) + rain * 0.09),
    permanganate: permanganate * (1 + 0.07 * wander(6, 4) + rain * 0.006),
    ammoniaNitrogen: ammoniaNitrogen * (1 + 0.15 * wander(7, 3) + rain * 0.012),
    phosphorus: phosphorus * (1 + 0.1 * wander(8, 4) + rain * 0.01),
  }
  if (!nitrogen) return always
  return {
    ...always,
    nitrogen: nitrogen * (1 + 0.08 * wander(9, 5) + rain * 0.005),
    chlorophyll: green / 1000,
    algaeDensity: green * 42_000,
  }
}

/** Now and then an instrument is cleaned; thermometers need none of that. */
const isMissed = ({ id }: Station, time: number, indicator: number) =>
  indicator > 0 && new Dice(id, time / measuringMs, indicator).happens(0.008)
