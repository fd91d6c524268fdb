import type { CapacitorConfig } from '@capacitor/cli'

export default {
  appId: 'cn.ostrelle.app',
  appName: 'Ostrelle',
  webDir: 'dist',
  android: {
    // Else positions end after five minutes in the background.
    useLegacyBridge: true,
  },
} satisfies CapacitorConfig
