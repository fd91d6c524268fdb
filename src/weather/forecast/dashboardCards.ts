/*
 * Turns a weather snapshot into the cards of the dashboard, each with its amount, a verdict and a
 * bar between two labelled ends. Most quantities go through ranged, which widens the day's range
 * by the present value before it writes the labels and computes the position, so that both speak
 * of the same range. Shares such as cloud cover use a fixed bar from 0 to 100%, and the daylight
 * card measures elapsed time between sunrise and sunset. Missing values stay undefined up to the
 * formatters, and a card without a usable range has no position.
 */
import {
  Cloud,
  CloudRain,
  Droplets,
  Eye,
  Gauge,
  type LucideIcon,
  Sunrise,
  Thermometer,
  Wind,
} from 'lucide-react'
import { minuteMs } from '../../base/chinaTime'
import { clamp } from '../../base/numbers'
import { clockText } from '../../common/days'
import { dash } from '../../common/format'
import { percentOf } from '../../common/sky/airTexts'
import {
  type Amount,
  amountText,
  distances,
  pressures,
  temperatures,
  type Units,
  windSpeeds,
} from '../../common/units'
import { trueNow } from '../../net/serverClock'
import { sunlightPeriodText } from '../../shared/sky/sun'
import { km } from '../../shared/unitFactors'
import {
  cloudCoverText,
  humidityComment,
  precipitationComment,
  pressureComment,
  temperatureComment,
  visibilityComment,
} from '../verdicts'
import type { DayRange, WeatherSnapshot } from './weatherSnapshot'

export interface DashboardCard {
  icon: LucideIcon
  heading: string
  amount: Amount
  /** The verdict in words. */
  description?: string
  lowLabel: string
  /**
   * Both labels are required even where there is no position; they then hold whatever the
   * formatter writes for a missing value, or a dash.
   */
  highLabel: string
  /** Where the value stands between low and high, 0..1. */
  position?: number
  accent: string
  /** Shows the sun's way in place of a bar. */
  isDaylight?: boolean
}

export function dashboardCards(weather: WeatherSnapshot, units: Units): DashboardCard[] {
  // These four bind a formatter to the user's unit. They accept undefined because ranged also
  // calls them for ends of the range that may be missing. Positions are computed from the raw
  // values, so changing a unit alters the labels but never the bar.
  const pressure = (pascals?: number) => pressures.amount(pascals, units.pressureUnit)
  const wind = (speed?: number) => windSpeeds.amount(speed, units.windSpeedUnit)
  const temperature = (celsius?: number) => temperatures.amount(celsius, units.temperatureUnit)
  const visibility = (m?: number) => distances.amount(m, units.distanceUnit)
  const { chanceOfRain, cloud, sunrise, sunset } = weather
  // Computed once, since the daylight card uses it for its text as well as for its position.
  const daylight = daylightProgress(sunrise, sunset)
  return [
    {
      icon: Gauge,
      heading: '气压',
      description: pressureComment(weather.pressure),
      accent: '#355c8a',
      ...ranged(weather.pressure, weather.todayPressure, pressure),
    },
    {
      icon: Wind,
      heading: '风速',
      description: `阵风 ${amountText(wind(weather.gust))}`,
      accent: '#2d7ff9',
      ...ranged(weather.windSpeed, weather.todayWind, wind),
    },
    {
      icon: Thermometer,
      heading: '温度',
      description: temperatureComment(weather.temperature),
      accent: '#d65a3a',
      ...ranged(weather.temperature, weather.todayTemperature, temperature),
    },
    {
      icon: CloudRain,
      heading: '降水',
      amount: percentOf(chanceOfRain),
      description: precipitationComment(weather.precipitation, chanceOfRain),
      accent: '#2aa6c8',
      ...share(chanceOfRain),
    },
    {
      icon: Cloud,
      heading: '云量',
      amount: percentOf(cloud),
      description: cloud === undefined ? undefined : cloudCoverText(cloud),
      accent: '#5a6b7d',
      ...share(cloud),
    },
    {
      icon: Sunrise,
      heading: '日照窗口',
      amount: { value: sunlightPeriodText(daylight) },
      lowLabel: `日出\n${clockText(sunrise)}`,
      highLabel: `日落\n${clockText(sunset)}`,
      position: daylight,
      accent: '#e08a00',
      isDaylight: true,
    },
    {
      icon: Droplets,
      heading: '湿度',
      description: humidityComment(weather.humidity, weather.temperature),
      accent: '#0f9d8a',
      ...ranged(weather.humidity, weather.todayHumidity, percentOf),
    },
    {
      icon: Eye,
      heading: '能见度',
      description: visibilityComment(weather.visibility),
      accent: '#2c8b75',
      ...visibilityRange(weather, visibility),
    },
  ]
}

/** Widens the day's range by the present value: the forecast range of the wind is that of the daytime alone. */
function withPresent({ min, max }: DayRange, value: number | undefined): DayRange {
  // A half-known range is left as it is: filling the gap with the present value would make up an
  // end that nobody foretold. With a range of 3 to 8 and a present value of 10 the result is 3 to
  // 10.
  if (value === undefined || min === undefined || max === undefined) return { min, max }
  return { min: Math.min(min, value), max: Math.max(max, value) }
}

/**
 * The result is spread into a card and supplies its amount, labels and position. With 10 in a
 * range of 3 to 8 the high label says 10 and the bar is full, where the unwidened range would show
 * an amount above its own upper label.
 */
function ranged(value: number | undefined, ofDay: DayRange, write: (value?: number) => Amount) {
  const range = withPresent(ofDay, value)
  return {
    amount: write(value),
    lowLabel: amountText(write(range.min)),
    highLabel: amountText(write(range.max)),
    position: positionInRange(value, range),
  }
}

/** A bar from 0 to 100%. */
function share(value: number | undefined) {
  // A missing share gets dashes and no position, which keeps it apart from a true 0 with its empty
  // bar.
  return value === undefined
    ? { lowLabel: dash, highLabel: dash }
    : { lowLabel: '0%', highLabel: '100%', position: clamp(value, 0, 1) }
}

/** Without a range of today, the bar ends at 20 km. */
function visibilityRange({ visibility, todayVisibility }: WeatherSnapshot, write: (m?: number) => Amount) {
  // The labels always come from the day's range, even when the position below falls back to the
  // fixed scale: 5 km without a range gives 0.25 between two labels for missing values. A position
  // of 0 is kept, because ?? replaces only a missing one.
  const card = ranged(visibility, todayVisibility, write)
  return {
    ...card,
    position: card.position ?? (visibility === undefined ? undefined : clamp(visibility / (20 * km), 0, 1)),
  }
}

/** Where a value stands between the day's lowest and highest, 0..1. */
function positionInRange(value: number | undefined, { min, max }: DayRange): number | undefined {
  // Compared with undefined and not tested for truth, since 0 is a valid value and a valid end, as
  // with temperatures.
  if (value === undefined || min === undefined || max === undefined) return undefined
  // An almost empty span would divide by zero or blow up rounding errors, so the value is put in
  // the middle. Otherwise 15 between 10 and 20 gives 5 / 10 = 0.5.
  const span = max - min
  return Math.abs(span) < 0.000001 ? 0.5 : clamp((value - min) / span, 0, 1)
}

/** The share of today's daylight that has passed. */
function daylightProgress(sunrise?: Date, sunset?: Date): number | undefined {
  if (!sunrise || !sunset) return undefined
  // Whole minutes, cut towards zero; negative when the second time is the earlier one.
  const minutes = (from: Date, to: Date) => Math.trunc((to.getTime() - from.getTime()) / minuteMs)
  const span = minutes(sunrise, sunset)
  // A sunset less than a minute after sunrise, or before it, gives no progress and no division by
  // zero. From 06:00 to 18:00 the span is 720 minutes, so 09:00 gives 180 / 720 = 0.25. Before
  // sunrise the clamp gives 0, after sunset 1.
  return span <= 0 ? undefined : clamp(minutes(sunrise, new Date(trueNow())) / span, 0, 1)
}
