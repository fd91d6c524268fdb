import { gcj02 } from '../base/coordinates'
import { showToast } from '../common/popups/toast'
import { navigateWithMapApp } from '../location/navigateWithMapApp'

/** The way to a water or spot whose details are there, and say where it lies. */
export function navigateToPlaceOf(name: string, { lat, lng }: { lat?: number; lng?: number } = {}) {
  if (lat === undefined || lng === undefined) return showToast('位置信息不可用')
  void navigateWithMapApp(name, gcj02(lat, lng))
}
