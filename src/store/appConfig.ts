/*
 * Holds the user's choices in one shared model and stores them as a single record. `load` reads
 * that record field by field through the readers in `choices`, and `change` replaces the values in
 * memory at once, then hands them on for storing without waiting. The size of texts follows the
 * model by an autorun.
 */
import { autorun } from 'mobx'
import { makeModel } from '../common/model'
import { anyRecord, number, oneOf, text } from '../common/values'
import { preference } from './preferences'

/** The user's choices of display and units, each with what holds when a stored record lacks it. */
const choices = {
  fontSizeScale: { reader: number, missing: 1 },
  language: { reader: text, missing: 'zh' },
  locationServiceType: { reader: oneOf('geolocator', 'amap'), missing: 'geolocator' },
  lengthUnit: { reader: oneOf('meter', 'feet'), missing: 'meter' },
  temperatureUnit: { reader: oneOf('celsius', 'fahrenheit'), missing: 'celsius' },
  pressureUnit: { reader: oneOf('hpa', 'kpa', 'mbar', 'bar', 'mmhg'), missing: 'hpa' },
  windSpeedUnit: { reader: oneOf('knot', 'ms', 'kmh', 'mph'), missing: 'ms' },
  currentSpeedUnit: { reader: oneOf('cms', 'ms', 'knot'), missing: 'ms' },
  distanceUnit: { reader: oneOf('km', 'mi', 'nm'), missing: 'km' },
  coordUnit: { reader: oneOf('dms', 'dm', 'dd'), missing: 'dd' },
} as const

type Choices = typeof choices
/**
 * A field has the type that its reader gives, less the `undefined` for a refused value.
 * `-readonly` lifts what `as const` would carry over.
 */
export type AppConfig = {
  -readonly [K in keyof Choices]: Choices[K]['reader'] extends (value: unknown) => infer T | undefined
    ? Exclude<T, undefined>
    : never
}

const storedConfig = preference('app_config', anyRecord)

/** One odd value costs only itself. */
export function readAppConfig(stored: Record<string, unknown>): AppConfig {
  // Walks the known keys, so others in the record don't get into the result. `??` replaces only
  // what the reader gives as undefined or null: an accepted 0 or empty text stays.
  const entries = Object.entries(choices).map(([key, { reader, missing }]) => [
    key,
    reader(stored[key]) ?? missing,
  ])
  return Object.fromEntries(entries) as AppConfig
}

/** A new installation differs from a stored record without these two. */
export const defaultAppConfig: AppConfig = {
  ...readAppConfig({}),
  locationServiceType: 'amap',
  windSpeedUnit: 'kmh',
}

class AppConfigProvider {
  current: AppConfig = defaultAppConfig

  constructor() {
    makeModel(this)
  }

  load() {
    const stored = storedConfig.stored()
    // Without a record `current` stays as it is, and the defaults are written, so that later
    // starts find `amap` and `kmh` there.
    if (stored) this.current = readAppConfig(stored)
    else void storedConfig.set(defaultAppConfig)
  }

  change(changes: Partial<AppConfig>) {
    const changed = Object.entries(changes).some(
      ([key, value]) => this.current[key as keyof AppConfig] !== value,
    )
    if (!changed) return
    this.current = { ...this.current, ...changes }
    // What is stored comes first: keys that `choices` doesn't know survive, and the current values
    // overrule the rest.
    void storedConfig.set({ ...storedConfig.stored(), ...this.current })
  }
}

export const appConfig = new AppConfigProvider()

/** Lets every text follow the chosen size. */
export function applyTextSize(root: HTMLElement) {
  // Runs at once, and gives the function that stops it.
  return autorun(() => root.style.setProperty('--font-scale', String(appConfig.current.fontSizeScale)))
}
