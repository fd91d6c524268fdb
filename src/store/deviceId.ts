import { randomId } from '../base/randomId'
import { preferences } from './preferences'
import { openSecret, writeSecret } from './secrets'

const secret = 'sync_device_id'

let known: string | undefined
let isKept = false

/**
 * Tells the user's phones apart; chosen once and then kept. It lies among the secrets, whose key never leaves the phone:
 * one that was set up from another gets an id of its own, and leaves that one's running track alone. Where it can't be
 * read, the next call tries again: a new one would make a stranger of this phone.
 */
export async function readDeviceId() {
  const kept = isKept ? known : await openSecret(secret)
  if (kept === undefined) return
  known = kept || deviceId()
  isKept = kept !== '' || (await writeSecret(secret, known))
}

export const deviceId = () => (known ??= preferences.pushClientId.get() ?? randomId())
