import { randomId } from '../base/randomId'
import { text } from '../base/readers'
import { preference, preferences } from './preferences'

const chosenDeviceId = preference('sync_device_id', text)

/** Tells the user's phones apart; chosen once and then kept. */
export function deviceId(): string {
  const kept = chosenDeviceId.get()
  if (kept) return kept
  const chosen = preferences.pushClientId.get() ?? randomId()
  void chosenDeviceId.set(chosen)
  return chosen
}
