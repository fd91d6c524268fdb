import { haversineMeters } from '../../common/distance'
import type { PageLife } from '../../navigation/PageLife'
import { onAppState } from '../../platform/appState'
import { watchHeading } from '../../platform/orientation'
import { currentLocation } from '../currentLocation'
import { HeadingFilter } from '../heading'
import type { LocationFix } from '../locationFix'
import { isLocationPermissionGranted } from '../locationPermission'
import { locationUpdates } from '../locationService'

const interval = 4000
/** Metres; less is the trembling of the measurement. */
const step = 5

/** Measures while the app is in front and may; the map asks for no permission by itself. */
export function followUser(life: PageLife, turned: (heading: number) => void) {
  let stop: (() => void) | undefined
  const start = async () => {
    if (stop || !(await isLocationPermissionGranted()) || !life.open || document.hidden) return
    const filter = new HeadingFilter()
    const stopLocating = locationUpdates(interval, moved)
    const stopTurning = watchHeading(
      ({ heading, accuracy }) => {
        const accepted = filter.accept(heading, accuracy)
        if (accepted !== undefined) turned(accepted)
      },
      () => {},
    )
    stop = () => {
      stopLocating()
      stopTurning()
    }
  }
  const end = () => {
    stop?.()
    stop = undefined
  }
  void start()
  life.onEnd(onAppState(inFront => (inFront ? void start() : end())))
  life.onEnd(end)
  return start
}

/** The names of the place stay those of the last answer; a few steps lead to no other town. */
function moved(fix: LocationFix) {
  const { fix: last } = currentLocation
  if (last && !last.isIpLocation && haversineMeters(last.gcj02, fix.gcj02) < step) return
  currentLocation.publish(last?.isIpLocation ? fix : { ...last, ...fix })
}
