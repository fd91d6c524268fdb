import { SetupError } from './SetupError'

/** What whoever starts the server can choose. */
export const readSettings = (env: Record<string, string | undefined>) => ({
  port: readPort(env.PORT || '8080'),
  // The stand-ins sign anybody in, so other machines reach them only where somebody wants that.
  host: env.HOST || 'localhost',
  dataFolder: env.DATA || 'data',
  standIns: isOn('STAND_INS', env),
  sampleWorld: isOn('SAMPLE_WORLD', env),
})

function readPort(text: string): number {
  const port = Number(text)
  if (/^\d+$/.test(text) && port > 0 && port < 65_536) return port
  throw new SetupError(`PORT is "${text}", but has to be a whole number from 1 to 65535.`)
}

function isOn(name: string, env: Record<string, string | undefined>): boolean {
  const value = env[name] || 'on'
  if (value === 'on' || value === 'off') return value === 'on'
  throw new SetupError(`${name} is "${value}", but has to be "on" or "off".`)
}
