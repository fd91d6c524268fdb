import { reaction } from 'mobx'
import type { PageLife } from '../../common/PageLife'
import { onAppState } from '../../platform/appState'
import { watchHeading } from '../../platform/orientation'
import { watchBrowserPermission } from '../../platform/permissions'
import { currentLocation } from '../currentLocation'
import { HeadingFilter } from '../heading'
import { stillThere } from '../locationFix'
import { isLocationPermissionGranted, locationPermission } from '../locationPermission'
import { locationUpdates } from '../locationService'
import { shareMove } from '../shareLocation'

const interval = 4000

/** Measures while the app is in front, as soon as it has the permission; it doesn't ask for it. */
export function followUser(life: PageLife, turned: (heading: number) => void) {
  let stop: (() => void) | undefined
  let leftAt = 0
  const start = async () => {
    if (!(await isLocationPermissionGranted()) || !life.open || document.hidden) return
    stop ??= measure(turned)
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
  const startAnew = () => {
    end()
    void start()
  }
  void start()
  life.onEnd(reaction(() => locationPermission.precision, startAnew))
  void watchBrowserPermission('geolocation', start, life.signal)
  life.onEnd(onAppState(inFront => (inFront ? comeBack() : end())))
  life.onEnd(end)
}

function measure(turned: (heading: number) => void) {
  const filter = new HeadingFilter()
  const stopLocating = locationUpdates(interval, shareMove)
  const stopTurning = watchHeading(
    ({ heading, accuracy }) => {
      const accepted = filter.accept(heading, accuracy)
      if (accepted !== undefined) turned(accepted)
    },
    () => {},
  )
  return () => {
    stopLocating()
    stopTurning()
  }
}
