import { randomId } from '../base/randomId'
import { preferences } from './preferences'
import { readSecret, writeSecret } from './secrets'

const secret = 'sync_device_id'

let known: string | undefined

/**
 * Tells the user's phones apart; chosen once and then kept. It lies among the secrets, whose key never leaves the phone:
 * one that was set up from another gets an id of its own, and leaves that one's running track alone.
 */
export async function readDeviceId() {
  const kept = await readSecret(secret)
  known = kept || choose()
  if (!kept) await writeSecret(secret, known)
}

const choose = () => preferences.pushClientId.get() ?? randomId()

export const deviceId = () => (known ??= choose())
