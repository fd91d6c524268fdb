import { reaction } from 'mobx'
import { dayOf, minuteMs } from '../base/chinaTime'
import { type Box, convertBox } from '../base/coordinates'
import { Latest } from '../common/loading/Latest'
import type { PageLife } from '../common/PageLife'
import type { MapRenderer } from '../map/MapRenderer'
import type { MapOverlay } from '../map/mapOverlay'
import type { MapRegion } from '../map/mapReports'
import { GrowingPause } from '../net/GrowingPause'
import { whenNetworkReturns } from '../net/networkReturn'
import { trueNow } from '../net/serverClock'
import { isHidden, onAppState } from '../platform/appState'

/** Milliseconds that the map must rest before its region is asked for. */
const restTime = 500
/** Of a server that stays away; the longest between two tries. */
const [firstPause, longestPause] = [8000, 2 * minuteMs]

/** After so long others may have changed what shows, such as hidden the place of a catch. */
const freshTime = 3 * minuteMs

/**
 * Keeps an overlay's data those of the region in view: one request where the camera rests, none for what it
 * only passes, and another try while a request fails. Nothing is asked for while `awake` says no.
 */
export function keepRegionFresh(
  life: PageLife,
  map: MapRenderer,
  overlay: MapOverlay,
  awake: () => boolean = () => true,
) {
  if (!overlay.refresh) return
  const latest = new Latest(life)
  let shown: { region: MapRegion; basis?: string; day: string; time: number } | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  const pause = new GrowingPause(firstPause, longestPause)

  const refresh = async () => {
    const { region } = map
    const { basis } = overlay
    const day = dayOf(trueNow())
    if (!region || !awake() || isHidden()) return
    if (shown?.basis === basis && shown?.day === day && isSameView(shown.region, region)) return
    await latest.run(
      signal => overlay.refresh!(region, signal),
      () => {
        shown = { region, basis, day, time: Date.now() }
        pause.beginAnew()
      },
      () => refreshIn(pause.next()),
    )
  }
  const refreshIn = (milliseconds: number) => {
    clearTimeout(timer)
    timer = setTimeout(refresh, milliseconds)
  }

  let begun = false
  const followCamera = reaction(
    () => map.region,
    region => {
      if (!region) return
      pause.beginAnew()
      // The first region is asked for at once; nobody is moving the map yet.
      refreshIn(begun ? restTime : 0)
      begun = true
    },
    { fireImmediately: true },
  )
  // No request while the map moves; where it stops is a new region.
  const holdWhileMoving = reaction(
    () => map.moving,
    moving => moving && clearTimeout(timer),
  )
  const followBasis = reaction(
    () => [overlay.basis, awake()].join(),
    () => refreshIn(0),
  )
  // What holds for a day, such as a ban, may change at midnight while the map stays open.
  const lookAtCalendar = () => {
    if (shown && shown.day !== dayOf(trueNow())) refreshIn(0)
  }
  life.every(minuteMs, lookAtCalendar)
  life.onShownAgain(() => {
    if (shown && Date.now() - shown.time > freshTime) shown = undefined
    refreshIn(0)
  })
  // A region that has been loaded is not asked for again.
  const catchUp = whenNetworkReturns(() => refreshIn(0))
  const comeBack = onAppState(inFront => inFront && refreshIn(0))
  for (const stop of [
    followCamera,
    holdWhileMoving,
    followBasis,
    catchUp,
    comeBack,
    () => clearTimeout(timer),
  ])
    life.onEnd(stop)
}

/** The same ground, also after a change to a base map of another coordinate system. */
function isSameView(a: MapRegion, b: MapRegion): boolean {
  const [boxA, boxB]: [Box, Box] = [convertBox(a.box, 'gcj02'), convertBox(b.box, 'gcj02')]
  const slack = (boxA.north - boxA.south) / 100
  const sides = ['west', 'south', 'east', 'north'] as const
  return Math.abs(a.zoom - b.zoom) < 0.01 && sides.every(side => Math.abs(boxA[side] - boxB[side]) < slack)
}
