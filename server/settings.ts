import { parseEnv } from 'node:util'
import { gcj02 } from '../src/base/coordinates'
import { buildSettings } from '../src/shared/buildSettings'
import { positionText } from '../src/shared/positionText'
import { SetupError } from './SetupError'

const names: readonly string[] = [
  'PORT',
  'HOST',
  'DATA',
  'STAND_INS',
  'LOGINS',
  'SAMPLE_WORLD',
  'HOME_POSITION',
  'WEATHER',
  'WEATHER_KEY',
  'FISH_SERVICE',
  'FISH_SERVICE_KEY',
  ...buildSettings,
]

/**
 * Reads `NAME=value` lines, and comments after "#". Whatever else stands there would get lost in silence, and with it, say,
 * that strangers can't sign in.
 */
export function parseSettings(text: string): Record<string, string> {
  // Some editors begin a file with an unseen sign, which would belong to the first name.
  const lines = text.replace(/^\uFEFF/, '').split(/\r?\n/)
  lines.forEach((line, i) => {
    // No line is shown, as it may hold a key.
    const where = `Line ${i + 1} of ostrelle.env`
    if (!/^\s*(#|$|(export\s+)?\w+\s*=)/.test(line))
      throw new SetupError(`${where} is no setting. Write NAME=value.`)
    const [told = ''] = line.split(/(^|\s)#/)
    const second = names.find(name => new RegExp(`=.*[^?&]${name}=`).test(told))
    if (second) throw new SetupError(`${where} holds two settings. ${second} needs a line of its own.`)
  })
  return parseEnv(lines.join('\n')) as Record<string, string>
}

/** Those that nothing here reads, perhaps since they are misspelt. */
export const unknownAmong = (settings: object) => Object.keys(settings).filter(name => !names.includes(name))

/** What whoever starts the server can choose. */
export function readSettings(env: Record<string, string | undefined>) {
  checkPosition(env.HOME_POSITION)
  const standIns = isOn('STAND_INS', env)
  if (standIns && env.LOGINS)
    throw new SetupError(
      'LOGINS names real services, but strangers could still sign in as anybody: STAND_INS has to be "off".',
    )
  return {
    port: readPort(env.PORT || '8080'),
    // The stand-ins sign anybody in, so other machines reach them only where somebody wants that.
    host: env.HOST || 'localhost',
    dataFolder: env.DATA || 'data',
    standIns,
    logins: env.LOGINS || undefined,
    sampleWorld: isOn('SAMPLE_WORLD', env),
    weather: readWeather(env),
  }
}

/** The world takes it from the environment itself, as the processes that draw it do. */
function checkPosition(text?: string) {
  if (text === undefined || positionText(gcj02)(text)) return
  throw new SetupError(
    `HOME_POSITION is "${text}", but has to be a latitude and a longitude, such as "24.4798,118.0894".`,
  )
}

/** Nothing for weather that is made up. */
function readWeather({ WEATHER: service, WEATHER_KEY: key }: Record<string, string | undefined>) {
  if (!service || service === 'sample') return undefined
  if (service === 'open-meteo') return { key }
  if (/^https?:\/\//.test(service) && URL.canParse(service))
    return { address: service.replace(/\/+$/, ''), key }
  throw new SetupError(
    `WEATHER is "${service}", but has to be "open-meteo", "sample" or the address of a server of your own.`,
  )
}

function readPort(text: string): number {
  const port = Number(text)
  if (/^\d+$/.test(text) && port > 0 && port < 65_536) return port
  throw new SetupError(`PORT is "${text}", but has to be a whole number from 1 to 65535.`)
}

function isOn(name: string, env: Record<string, string | undefined>): boolean {
  const value = env[name] ?? 'on'
  if (value === 'on' || value === 'off') return value === 'on'
  throw new SetupError(`${name} is "${value}", but has to be "on" or "off".`)
}
