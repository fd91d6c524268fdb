import { dayMs } from '../../../src/base/chinaTime'
import { meanOf, rounded } from '../../../src/base/numbers'
import type { SkyPlace } from '../sky/climate'
import { noise } from '../sky/noise'
import { type Course, runoff } from './rainfall'

interface Gauge {
  river: string
  /** The water that it measures, as the map calls it, where that differs. */
  onMap?: string
  /** Where the rain falls that comes past here. */
  basin: SkyPlace[]
  course: Course
  /** Metres without rain, and what each millimetre on its way adds. */
  usual: number
  perMillimetre: number
  reservoir?: true
}

const northStream = { lat: 25.3, lng: 117.4 }
const westStream = { lat: 24.4, lng: 117.2 }
const tongan = { lat: 24.85, lng: 118.1 }

/** Levels and basins are about those of the real rivers. */
const gauges: Record<string, Gauge> = {
  浦南水文站: {
    river: '九龙江',
    basin: [northStream],
    course: { rise: 0.4, fall: 1.6 },
    usual: 5.4,
    perMillimetre: 0.07,
  },
  郑店水文站: {
    river: '九龙江',
    onMap: '九龙江西溪',
    basin: [westStream],
    course: { rise: 0.3, fall: 1.4 },
    usual: 3.6,
    perMillimetre: 0.06,
  },
  石码水位站: {
    river: '九龙江',
    basin: [northStream, westStream],
    course: { rise: 2.5, fall: 2 },
    usual: 1.2,
    perMillimetre: 0.04,
  },
  石砻水文站: {
    river: '晋江',
    basin: [{ lat: 25.2, lng: 118 }],
    course: { rise: 0.4, fall: 1.6 },
    usual: 6.1,
    perMillimetre: 0.06,
  },
  新西桥水位站: {
    river: '同安西溪',
    onMap: '西溪',
    basin: [tongan],
    course: { rise: 0.2, fall: 0.8 },
    usual: 4.3,
    perMillimetre: 0.05,
  },
  汀溪水库水位站: {
    river: '同安西溪',
    onMap: '汀溪水库',
    basin: [tongan],
    course: { rise: 0.5, fall: 25 },
    usual: 58.5,
    perMillimetre: 0.02,
    reservoir: true,
  },
  石兜水库水位站: {
    river: '后溪',
    onMap: '石兜水库',
    basin: [{ lat: 24.75, lng: 118 }],
    course: { rise: 0.5, fall: 25 },
    usual: 52.8,
    perMillimetre: 0.018,
    reservoir: true,
  },
}

export const riverOf = (station: string) => gauges[station]?.river
/** The water that a gauge speaks for, as the map calls it. */
export const waterOf = (station: string) => gauges[station]?.onMap ?? riverOf(station)
export const isReservoir = (station: string) => gauges[station]?.reservoir ?? false

/** Gauges are read at 08:00, when UTC begins its day. */
export const lastReading = (now: number) => Math.floor(now / dayMs) * dayMs

/** Metres at a gauge, as it was read then; missing where no gauge stands. */
export function levelAt(station: string, time: number): number | undefined {
  const gauge = gauges[station]
  if (!gauge) return undefined
  const { basin, course, usual, perMillimetre } = gauge
  const onItsWay = meanOf(basin.map(place => runoff(place, time, course)))
  // Sluices and locks are never quite still.
  const ripple = 0.03 * noise(time / dayMs / 2.7, usual, 0, 61)
  return rounded(usual + onItsWay * perMillimetre + ripple)
}
