import { autorun } from 'mobx'
import { makeModel } from '../base/model'
import { anyRecord, number, oneOf, text } from '../base/readers'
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
export type UserSettings = {
  -readonly [K in keyof Choices]: Choices[K]['reader'] extends (value: unknown) => infer T | undefined
    ? Exclude<T, undefined>
    : never
}

const storedSettings = preference('app_config', anyRecord)

/** A value that can't be read gets its usual one; the others stay. */
export function readUserSettings(stored: Record<string, unknown>): UserSettings {
  const entries = Object.entries(choices).map(([key, { reader, missing }]) => [
    key,
    reader(stored[key]) ?? missing,
  ])
  return Object.fromEntries(entries) as UserSettings
}

/** Of a new installation. These two differ from what a stored record without them means. */
export const defaultUserSettings: UserSettings = {
  ...readUserSettings({}),
  locationServiceType: 'amap',
  windSpeedUnit: 'kmh',
}

class UserSettingsStore {
  constructor() {
    makeModel(this)
  }

  get current(): UserSettings {
    const stored = storedSettings.get()
    return stored ? readUserSettings(stored) : defaultUserSettings
  }

  /** So that web pages of ours find them, too. */
  storeDefaults() {
    if (!storedSettings.stored()) void storedSettings.set(defaultUserSettings)
  }

  change(changes: Partial<UserSettings>) {
    const changed = Object.entries(changes).some(
      ([key, value]) => this.current[key as keyof UserSettings] !== value,
    )
    if (changed) void storedSettings.set({ ...storedSettings.stored(), ...this.current, ...changes })
  }
}

export const userSettings = new UserSettingsStore()

/** Lets every text follow the chosen size. */
export function applyTextSize(root: HTMLElement) {
  return autorun(() => root.style.setProperty('--font-scale', String(userSettings.current.fontSizeScale)))
}
