/*
 * Plays the Android side of Capacitor inside a browser page, so that the app finds native plugins
 * and calls them. One object holds the phone's settings and the deeds done so far; the plugins
 * read and change it, and the tests reach the same object through the window. The playing function
 * is sent into the page as text before the app's scripts run, so it can use nothing from outside
 * itself but its settings, which must be plain data. Each page load runs it anew, with the first
 * settings and an empty list, while what was put into the secure storage stays.
 */
import type { Phone } from './phone'

/** What the user has set on his phone, and what the app has had it do. */
interface Android {
  /** The phone's own switch, for all apps. */
  location: boolean
  /** What this app may know of the user's position. */
  position: 'prompt' | 'denied' | 'approximate' | 'exact'
  /** What the user chooses when he is asked for it, or in the settings. */
  chooses: 'denied' | 'approximate' | 'exact'
  /** What this app may see of the user's photos. He agrees when he is asked. */
  photos: 'denied' | 'limited' | 'granted'
  /** The phone has no room left for a picture. */
  full: boolean
  /**
   * In the order in which they happened, since the page was last loaded. Tests compare the whole
   * list, so a new kind of deed changes what they expect.
   */
  done: string[]
}

/**
 * A plugin method. What it returns or throws settles the app's promise, while tell may pass on
 * data at any time.
 */
type Call = (options: Record<string, string>, tell: (data: object) => void) => unknown

interface Measured {
  timestamp: number
  coords: object
}

/** Runs in the page. What is not played here is done by the browser. */
function playAndroid(settings: Partial<Android>) {
  const phone: Android = {
    location: true,
    position: 'exact',
    chooses: 'exact',
    photos: 'denied',
    full: false,
    done: [],
    ...settings,
  }
  // Drops the new length that push returns, which would otherwise become the plugin's answer.
  const did = (deed: string) => void phone.done.push(deed)
  const failure = (message: string, code?: string) => Object.assign(new Error(message), { code })

  // With the switch off this throws, whatever the app is allowed. A rough permission shows as
  // location denied but coarseLocation granted, which is how the app can tell it from a full
  // refusal.
  const states = () => {
    if (!phone.location) throw failure('Location services are not enabled.', 'OS-PLUG-GLOC-0007')
    if (phone.position === 'exact') return { location: 'granted', coarseLocation: 'granted' }
    if (phone.position === 'approximate') return { location: 'denied', coarseLocation: 'granted' }
    return { location: phone.position, coarseLocation: phone.position }
  }
  // An exact or a denied position is final, so nobody is asked again. An approximate one can still
  // be raised: if the user now chooses exact, it becomes exact.
  const ask = () => {
    if (phone.position === 'exact' || phone.position === 'denied') return
    did('asked for the position')
    phone.position = phone.chooses
  }
  let isRecording = false
  const measure: Call = ({ enableHighAccuracy }) => {
    // A rough permission suffices unless high accuracy is wanted. With approximate and no high
    // accuracy nobody is asked, and the position comes with an accuracy of 2000 metres instead of
    // 8.
    if (enableHighAccuracy || phone.position !== 'approximate') ask()
    if (!phone.location || !/exact|approximate/.test(phone.position)) throw failure('No position')
    const accuracy = phone.position === 'exact' ? 8 : 2000
    return { timestamp: Date.now(), coords: { latitude: 24.4545, longitude: 118.0745, accuracy } }
  }

  /** In a format that no web view reads, taken upright. */
  const photo = {
    id: 'content://media/1',
    name: 'IMG_1.heic',
    width: 3000,
    height: 4000,
    takenAt: 1_767_225_600,
  }
  // As upright as the photo of 3000 by 4000: a side of 2560 gives 1920 by 2560. The painted square
  // is wider than the canvas, which cuts it off.
  const pictureOf = (side: number) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 0.75 * side, height: side })
    canvas.getContext('2d')!.fillRect(0, 0, side, side)
    return canvas.toDataURL('image/jpeg')
  }

  const plugins: Record<string, Record<string, Call>> = {
    App: {
      // Whatever event is listened for, its listener becomes the window's pressBack, and a later
      // one replaces it.
      addListener: (_, tell) => Object.assign(window, { pressBack: tell }),
      exitApp: () => did('ended the app'),
      minimizeApp: () => did('went to the background'),
    },
    AppLauncher: {
      canOpenUrl: () => ({ value: true }),
      openUrl({ url }) {
        did(`opened ${url}`)
        return { completed: true }
      },
    },
    BackgroundGeolocation: {
      checkPermissions: () => ({ backgroundLocation: 'granted', notification: 'granted' }),
      start(options, tell) {
        // Unlike locating, recording takes nothing less than an exact position, and it does not
        // ask for one itself.
        if (phone.position !== 'exact' || !phone.location) throw failure('No permission', 'NOT_AUTHORIZED')
        did('began to measure in the background')
        isRecording = true
        const { coords, timestamp } = measure(options, tell) as Measured
        // Tells of one position and no more. The plugin has its values side by side and calls the
        // timestamp time, so the measured object is reshaped.
        tell({ ...coords, time: timestamp })
      },
      stop() {
        // A stop without a start before it is no deed, so the app may call it as a precaution
        // without spoiling a test's list.
        if (isRecording) did('stopped to measure in the background')
        isRecording = false
      },
    },
    Camera: {
      checkPermissions: () => ({ camera: 'granted', photos: 'granted' }),
    },
    BatteryOptimization: { isBatteryOptimizationEnabled: () => ({ enabled: false }) },
    Geolocation: {
      checkPermissions: states,
      requestPermissions() {
        // Called for its error: with the switch off the request fails before the user is asked, so
        // no question is noted.
        states()
        ask()
        return states()
      },
      getCurrentPosition: measure,
      watchPosition: (options, tell) => tell(measure(options, tell) as object),
      clearWatch: () => {},
    },
    NativeSettings: {
      open({ optionAndroid }) {
        did(`opened the settings: ${optionAndroid}`)
        // The location page turns on the switch for all apps. Any other page applies the user's
        // choice directly, which is the way out of a denied position, since asking no longer helps
        // there.
        if (optionAndroid === 'location') phone.location = true
        else phone.position = phone.chooses
        return { status: true }
      },
    },
    PhotoAlbum: {
      access: () => ({ access: phone.photos }),
      askAccess() {
        did('asked for the photos')
        phone.photos = 'granted'
        return { access: phone.photos }
      },
      albums: () => ({ count: 1, albums: [{ id: '1', name: 'Camera', count: 1 }] }),
      photos: () => ({ photos: [photo] }),
      picture: ({ side }) => ({ address: pictureOf(Number(side)) }),
      original: () => ({ address: 'data:image/heic;base64,AAAA', type: 'image/heic' }),
      save({ name, type }) {
        // Comes before the deed is noted, so that the list holds pictures really saved. Of the
        // name, the part before the first underscore is noted.
        if (phone.full) throw failure('write failed: ENOSPC (No space left on device)', 'full')
        did(`saved ${name?.split('_')[0]} as ${type}`)
      },
    },
    SecureStorage: {
      // Kept in the browser's own storage, so it outlasts a restart of the page, unlike the phone
      // object. An unknown key gives null.
      internalGetItem: ({ prefixedKey = '' }) => ({ data: localStorage.getItem(prefixedKey) }),
      internalSetItem: ({ prefixedKey = '', data = '' }) => localStorage.setItem(prefixedKey, data),
      internalRemoveItem: ({ prefixedKey = '' }) => localStorage.removeItem(prefixedKey),
    },
  }

  // Being async, it turns whatever a plugin throws into a rejected promise. A plugin or method
  // that is not played here resolves to undefined instead of failing.
  const call = async (plugin: string, method: string, options = {}, tell = (_: object) => {}) =>
    plugins[plugin]?.[method]?.(options, tell)
  // Capacitor goes by the declared type: callback methods get the app's function passed along,
  // promise methods do not. A new method that keeps telling must be added here, or its tell would
  // do nothing.
  const keepsTelling = /^(addListener|watchPosition|start)$/
  const methodsOf = (plugin: object) =>
    Object.keys(plugin).map(name => ({ name, rtype: keepsTelling.test(name) ? 'callback' : 'promise' }))
  const headers = Object.entries(plugins).map(([name, plugin]) => ({ name, methods: methodsOf(plugin) }))
  // The window gets the phone object itself, not a copy, so a later change by a test is seen by
  // the plugins at once.
  Object.assign(window, {
    android: phone,
    CapacitorCustomPlatform: { name: 'android' },
    Capacitor: { PluginHeaders: headers, nativePromise: call, nativeCallback: call },
  })
}

declare const android: Android
declare const pressBack: (event: object) => void

/** From its next start on the phone runs the app as Android does. */
export async function asAndroid({ page }: Phone, settings: Partial<Android> = {}) {
  await page.addInitScript(playAndroid, settings)
  return {
    /** So quickly that nothing is drawn between two presses. */
    pressBack: (times = 1) =>
      page.evaluate(times => {
        for (let press = 0; press < times; press++) pressBack({ canGoBack: true })
      }, times),
    done: () => page.evaluate(() => android.done),
    // Holds until the page is loaded again, when the settings given at first return.
    change: (settings: Partial<Android>) =>
      page.evaluate(settings => Object.assign(android, settings), settings),
  }
}
