import { isAesKeyLength } from '../shared/signature'
import { preferences } from '../store/preferences'
import { readSecret, writeSecret } from '../store/secrets'

let localId: Promise<string> | undefined

/** By this id the server knows the installation. It opens the delivered signing keys, so it is a secret, too. */
export async function signClientId(): Promise<string> {
  const pushId = preferences.pushClientId.get() ?? ''
  if (isAesKeyLength(pushId)) return pushId
  localId ??= loadOrCreate()
  return localId
}

async function loadOrCreate(): Promise<string> {
  const stored = (await readSecret('local_sign_cid')).trim()
  if (/^tkvrel[a-z0-9]{26}$/.test(stored)) return stored
  const digits = crypto.getRandomValues(new Uint8Array(26))
  const created = `tkvrel${Array.from(digits, digit => (digit % 16).toString(16)).join('')}`
  await writeSecret('local_sign_cid', created)
  return created
}
