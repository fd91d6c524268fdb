import { Capacitor } from '@capacitor/core'
import { Geolocation } from '@capacitor/geolocation'
import { Preferences } from '@capacitor/preferences'

/** Who allows `location` may have allowed only to know roughly where he is. */
export type PermissionKind =
  'location' | 'exactLocation' | 'backgroundLocation' | 'notifications' | 'camera' | 'photos'

/**
 * `denied` can be asked again, `permanentlyDenied` only be changed in the system's settings. `restricted` is what no app
 * gets: the position, while the phone's location is switched off.
 */
export type PermissionStatus = 'granted' | 'limited' | 'denied' | 'permanentlyDenied' | 'restricted'

const onPhone = Capacitor.isNativePlatform()

interface Facility {
  status(): Promise<PermissionStatus>
  request(): Promise<PermissionStatus>
}

/** Nothing of this app runs in the background of a browser. */
const notNeeded: Facility = { status: async () => 'granted', request: async () => 'granted' }

/** What the plugin answers with on a phone whose location is switched off. */
const switchedOff = 'OS-PLUG-GLOC-0007'

const location = (precision: 'location' | 'coarseLocation'): Facility => ({
  async status() {
    try {
      const states = await Geolocation.checkPermissions()
      if (states[precision] === 'granted') return 'granted'
      // The system still asks for more.
      return states.coarseLocation === 'granted' ? 'denied' : statusOf(states.location)
    } catch (error) {
      if ((error as { code?: string }).code === switchedOff) return 'restricted'
      throw error
    }
  },
  async request() {
    await Geolocation.requestPermissions().catch(() => undefined)
    return this.status()
  },
})

/** Under this key a yes to the browser's question is kept for later runs: Safari up to 18 goes on telling "prompt". */
const yesKey = 'browser_location_allowed'

/** Called with whatever keeps a browser from measuring. Gives whether the user has refused. */
export function noteLocationFault(fault: { code: unknown }) {
  const isRefused = fault.code === 1
  if (isRefused) void Preferences.remove({ key: yesKey })
  return isRefused
}

const toldByBrowser = async () =>
  (await navigator.permissions?.query({ name: 'geolocation' }).catch(() => undefined))?.state ?? 'prompt'

const locationInBrowser: Facility = {
  async status() {
    const told = await toldByBrowser()
    if (told !== 'prompt') return statusOf(told)
    return (await Preferences.get({ key: yesKey })).value ? 'granted' : 'denied'
  },
  /** It asks when a position is wanted. */
  async request() {
    const fault = await new Promise<GeolocationPositionError | undefined>(done =>
      navigator.geolocation.getCurrentPosition(() => done(undefined), done),
    )
    // Other faults come only after he has allowed it.
    if (fault && noteLocationFault(fault)) return this.status()
    // Whoever has allowed it only once is asked by others again.
    if ((await toldByBrowser()) === 'prompt') await Preferences.set({ key: yesKey, value: 'true' })
    return 'granted'
  },
}

const camera: Facility = {
  async status() {
    const { Camera } = await import('@capacitor/camera')
    // Some browsers tell only when they are asked to open it.
    const { camera } = await Camera.checkPermissions().catch(() => ({ camera: 'prompt' }))
    return statusOf(camera)
  },
  async request() {
    const { Camera } = await import('@capacitor/camera')
    if (onPhone) {
      const { camera } = await Camera.requestPermissions({ permissions: ['camera'] })
      return statusOf(camera)
    }
    // A browser asks when the camera is wanted.
    try {
      const stream = await navigator.mediaDevices.getUserMedia({ video: true })
      for (const track of stream.getTracks()) track.stop()
      return 'granted'
    } catch (error) {
      // One that is missing or busy was not refused.
      return error instanceof DOMException && error.name === 'NotAllowedError' ? camera.status() : 'granted'
    }
  },
}

/** What a recording needs on a phone that is locked. */
function forRecording(kind: 'backgroundLocation' | 'notification'): Facility {
  const load = () => import('@capgo/background-geolocation')
  return {
    async status() {
      const { BackgroundGeolocation } = await load()
      const state = (await BackgroundGeolocation.checkPermissions())[kind]
      return state === 'always' ? 'granted' : statusOf(state ?? 'granted')
    },
    async request() {
      const { BackgroundGeolocation } = await load()
      await BackgroundGeolocation.requestPermissions({ permissions: [kind] })
      return this.status()
    },
  }
}

/** The library lies in a higher room, and is loaded when somebody asks. */
const photos: Facility = {
  status: async () => (await import('../media/photoLibrary')).photoLibrary.access(),
  request: async () => (await import('../media/photoLibrary')).photoLibrary.askAccess(),
}

const facilities: Record<PermissionKind, Facility> = {
  location: onPhone ? location('coarseLocation') : locationInBrowser,
  exactLocation: onPhone ? location('location') : locationInBrowser,
  camera,
  backgroundLocation: onPhone ? forRecording('backgroundLocation') : notNeeded,
  notifications: onPhone ? forRecording('notification') : notNeeded,
  photos,
}

/** "prompt" is the platforms' word for a question that was not yet answered for good. */
const statusOf = (state: string): PermissionStatus =>
  state === 'granted' ? 'granted' : state === 'denied' ? 'permanentlyDenied' : 'denied'

export const permissionStatus = (kind: PermissionKind) => facilities[kind].status()

/** Shows the system's own question, where it still has one. */
export const requestPermission = (kind: PermissionKind) => facilities[kind].request()

export const isUsable = (status: PermissionStatus): status is 'granted' | 'limited' =>
  status === 'granted' || status === 'limited'

/** Unlike a phone's, a browser's settings open beside the page: no return to the app tells that they have changed. */
export async function watchBrowserPermission(
  name: 'camera' | 'geolocation',
  changed: () => void,
  signal: AbortSignal,
) {
  if (onPhone) return
  const status = await navigator.permissions?.query({ name }).catch(() => undefined)
  status?.addEventListener('change', changed, { signal })
}
