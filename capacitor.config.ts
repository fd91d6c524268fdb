import type { CapacitorConfig } from '@capacitor/cli'

export default {
  appId: 'cn.ostrelle.app',
  appName: 'Ostrelle',
  // Not the folder that a running server shows to browsers.
  webDir: '.cache/android',
  android: {
    // Of the first picture, which would else flash white.
    backgroundColor: '#eceff3',
    // Else positions end after five minutes in the background.
    useLegacyBridge: true,
    // The app itself always comes by https; a server at home may have no certificate. Beside any other, only pictures
    // and maps may come by plain http: the phone fetches them, and the web view takes nothing else.
    allowMixedContent: process.env.VITE_API_BASE_URL?.startsWith('http:') ?? false,
  },
  plugins: {
    // A server that was made for phones need not allow foreign web pages, such as the app's own.
    CapacitorHttp: { enabled: true },
    LocalNotifications: { smallIcon: 'ic_notification', iconColor: '#256275' },
    // Dark signs on the light app, also on a phone set to dark.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
  },
} satisfies CapacitorConfig
