import type { CapacitorConfig } from '@capacitor/cli'

export default {
  appId: 'cn.ostrelle.app',
  appName: 'Ostrelle',
  webDir: 'dist',
} satisfies CapacitorConfig
