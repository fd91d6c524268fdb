import { pathToFileURL } from 'node:url'
import { SetupError } from '../SetupError'
import { noOutsideServices, type OutsideServices, playCaptcha, type RealServices } from './standIns'

/**
 * The operator's own file, which lies outside the program, so that an update leaves it as it is. It exports those of
 * `RealServices` that he has; nobody can sign in by the others.
 */
export async function connectLogins(file: string) {
  const own: Partial<RealServices> = await import(pathToFileURL(file).href).catch(error => {
    throw new SetupError(`The logins in ${file} cannot be used: ${(error as Error).message}`)
  })
  if (![own.sendSms, own.phoneOfCarrierToken, own.wechatUserOfCode].some(each => typeof each === 'function'))
    throw new SetupError(`${file} connects no login: it has to export sendSms, as docs/server.md shows.`)
  return (...parts: Parameters<typeof playCaptcha>): OutsideServices => ({
    ...noOutsideServices,
    ...playCaptcha(...parts),
    ...own,
    areStandIns: false,
  })
}
