import type { PageLife } from '../../common/PageLife'
import { onAppState } from '../../platform/appState'
import { watchHeading } from '../../platform/orientation'
import { HeadingFilter } from '../heading'
import { isLocationPermissionGranted } from '../locationPermission'
import { locationUpdates } from '../locationService'
import { shareMove } from '../shareLocation'

const interval = 4000

/** Measures while the app is in front and may; the map asks for no permission by itself. */
export function followUser(life: PageLife, turned: (heading: number) => void) {
  let stop: (() => void) | undefined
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
  }
  void start()
  life.onEnd(onAppState(inFront => (inFront ? void start() : end())))
  life.onEnd(end)
  return start
}
