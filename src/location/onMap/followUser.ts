import type { PageLife } from '../../common/PageLife'
import { onAppState } from '../../platform/appState'
import { watchHeading } from '../../platform/orientation'
import { currentLocation } from '../currentLocation'
import { HeadingFilter } from '../heading'
import { stillThere } from '../locationFix'
import { isLocationPermissionGranted } from '../locationPermission'
import { locationUpdates } from '../locationService'
import { shareMove } from '../shareLocation'

const interval = 4000

/** Measures while the app is in front, if it has the permission; it doesn't ask for it. */
export function followUser(life: PageLife, turned: (heading: number) => void) {
  let stop: (() => void) | undefined
  let leftAt = 0
  const start = async () => {
    if (stop || !(await isLocationPermissionGranted()) || !life.open || document.hidden) return
    const filter = new HeadingFilter()
    const stopLocating = locationUpdates(interval, shareMove)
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
    leftAt = Date.now()
  }
  const comeBack = () => {
    // A recording may have measured positions in the background.
    const lastSeen = Math.max(leftAt, currentLocation.fix?.timestamp ?? 0)
    if (Date.now() - lastSeen > stillThere) currentLocation.growOld()
    void start()
  }
  void start()
  life.onEnd(onAppState(inFront => (inFront ? comeBack() : end())))
  life.onEnd(end)
  return start
}
