import { Capacitor } from '@capacitor/core'
import { whenBack } from './appState'
import { logWarning } from './log'

const load = () => import('@capawesome-team/capacitor-android-battery-optimization')
const hasPolicy = Capacitor.getPlatform() === 'android'

/** Whether the phone lets the app work on while it is locked, however long. */
export async function isBatteryUnrestricted(): Promise<boolean> {
  if (!hasPolicy) return true
  try {
    const { BatteryOptimization } = await load()
    return !(await BatteryOptimization.isBatteryOptimizationEnabled()).enabled
  } catch (error) {
    logWarning('无法读取省电策略', error)
    return false
  }
}

/** Opens the system's page for it, until the user is back; false where there is none. */
export async function openBatterySettings(): Promise<boolean> {
  if (!hasPolicy) return false
  try {
    const { BatteryOptimization } = await load()
    await BatteryOptimization.openBatteryOptimizationSettings()
    await whenBack()
    return true
  } catch (error) {
    logWarning('无法打开省电策略', error)
    return false
  }
}
