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
  async function close() {
    await phones?.close()
    await server?.close()
  }
  beforeEach(async () => {
    await close()
    server = new MakerServer()
    phones = new Phones(await server.start())
  })
  afterAll(close)
  return {
    /** What phones have asked that the server doesn't know. */
    complaints: () => [...server.complaints],
    loseAnswer: (path: string) => server.loseAnswer(path),
    answers: () => server.answers,
    phone: (options?: PhoneOptions) => phones!.phone(options, remembered),
  }
}
