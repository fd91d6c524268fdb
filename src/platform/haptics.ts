import { Haptics, ImpactStyle } from '@capacitor/haptics'

/** The light tick under the finger; a phone without it stays still. */
export function tick() {
  Haptics.impact({ style: ImpactStyle.Light }).catch(() => undefined)
}
