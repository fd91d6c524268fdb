/*
 * Keeps one measurement of place and heading running while the page is open, the app is visible
 * and the permission is there. The variable stop holds the running measurement's end function and
 * doubles as the sign that one runs; start, end and startAnew all work through it. Fixes go to
 * shareMove, filtered headings to the caller.
 */
import { reaction } from 'mobx'
import type { PageLife } from '../../common/PageLife'
import { onAppState } from '../../platform/appState'
import { watchHeading } from '../../platform/orientation'
import { watchBrowserPermission } from '../../platform/permissions'
import { currentLocation } from '../currentLocation'
import { HeadingFilter } from '../heading'
import { isLocationPermissionGranted, locationPermission } from '../locationPermission'
import { getCurrentLocation, locationUpdates } from '../locationService'
import { shareMove } from '../shareLocation'

const interval = 4000
/** Milliseconds. At rest a browser says nothing, unless it is asked. */
const silence = 60_000

/** Measures while the app is in front, as soon as it has the permission; it doesn't ask for it. */
export function followUser(life: PageLife, turned: (heading: number) => void) {
  let stop: (() => void) | undefined
  const start = async () => {
    // The page may have closed or the app gone to the back during the wait for the permission, so
    // both are checked after it.
    if (!(await isLocationPermissionGranted()) || !life.open || document.hidden) return
    // Several triggers can call start at nearly the same time; only the first begins a
    // measurement, as a second would overwrite the function that ends the first.
    stop ??= measure(turned)
  }
  const end = () => {
    stop?.()
    stop = undefined
  }
  const startAnew = () => {
    // Without ending first, start would keep the measurement begun under the former precision.
    end()
    void start()
  }
  const ask = async () => {
    currentLocation.lookAtAge()
    // One that still looks for its satellites would only be disturbed.
    if (!stop || !currentLocation.exactPosition || currentLocation.exactWithin(silence)) return
    // Reached only when a position is known but older than a minute: one of 20 seconds ago is left
    // alone, one of 70 seconds ago is renewed. The rough network position is refused, as it would
    // replace an exact one.
    const fix = await getCurrentLocation({ shortTimeout: false, allowIpFallback: false })
    if (fix) shareMove(fix)
  }
  void start()
  life.every(silence, ask)
  // The look inside start can itself change the precision and lead here; the next look finds the
  // same value, so this doesn't go round in circles.
  life.onEnd(reaction(() => locationPermission.precision, startAnew))
  void watchBrowserPermission('geolocation', start, life.signal)
  const comeBack = () => {
    currentLocation.lookAtAge()
    void start()
  }
  life.onEnd(onAppState(inFront => (inFront ? comeBack() : end())))
  life.onEnd(end)
}

function measure(turned: (heading: number) => void) {
  const filter = new HeadingFilter()
  const stopLocating = locationUpdates(interval, shareMove)
  const stopTurning = watchHeading(
    ({ heading, accuracy }) => {
      // The filter gives undefined for a reading it doesn't accept, and the last heading then
      // stays.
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
