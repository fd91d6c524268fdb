import { afterAll, beforeEach } from 'vitest'
import { type PhoneOptions, Phones } from '../phones'
import { MakerServer } from './MakerServer'
import { user } from './samples'

/** Somebody is signed in there: the maker's ways to do so need kits that a browser lacks. */
const remembered = {
  'CapacitorStorage.privacy_agreed': 'true',
  'CapacitorStorage.is_logged_in': 'true',
  'CapacitorStorage.user_info': JSON.stringify(user),
  'capacitor-storage_user_token': '"token"',
}

/** The maker's server, begun anew for each test, and phones that use it. */
export function makerWorld() {
  let server: MakerServer
  let phones: Phones | undefined
  let address: string
  async function close() {
    await phones?.close()
    await server?.close()
  }
  beforeEach(async () => {
    await close()
    server = new MakerServer()
    address = await server.start()
    phones = new Phones(address)
  })
  afterAll(close)
  return {
    /** What phones have asked that the server doesn't know. */
    complaints: () => [...server.complaints],
    loseAnswer: (path: string) => server.loseAnswer(path),
    answers: () => server.answers,
    /** @param kept what lies on the phone already, by its stored names */
    phone(options?: PhoneOptions, kept: Record<string, string> = {}) {
      const localStorage = Object.entries({ ...remembered, ...kept }).map(([name, value]) => ({
        name,
        value,
      }))
      return phones!.phone(options, { cookies: [], origins: [{ origin: address, localStorage }] })
    },
  }
}
