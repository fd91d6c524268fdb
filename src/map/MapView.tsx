/*
 * Gives a map an engine for as long as it is mounted and shows how far that has come. An effect
 * loads the engine's code, starts it in the canvas element and keeps the promise of the function
 * that ends it. The outcome, and later reports about the graphics, set the state that decides
 * between the waiting view, the children and the retry view.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { FailedView, LoadingView } from '../common/loading/waitingViews'
import { engineIsThere, loadEngine } from './loadEngine'
import type { MapRenderer } from './MapRenderer'
import styles from './MapView.module.css'
import type { MapTap } from './mapReports'
import { askForTiles } from './tiles/askForTiles'
import { MissingTiles, UnknownGround } from './tiles/MissingTiles'

interface MapViewProps {
  map: MapRenderer
  /** No finger moves it. Read once, when the map starts. */
  still?: boolean
  onTap?: (tap: MapTap) => void
  onLongPress?: (tap: MapTap) => void
  /** Two quick taps are two taps, and do not zoom. */
  everyTapCounts?: boolean
  /** Lies over the map. */
  children?: ReactNode
}

/** The element of one map; it fills the element around it. */
export function MapView({
  map,
  still = false,
  onTap,
  onLongPress,
  everyTapCounts = false,
  children,
}: MapViewProps) {
  const canvas = useRef<HTMLDivElement>(null)
  const [state, setState] = useState<'loading' | 'running' | 'failed'>('loading')
  const [tries, setTries] = useState(0)
  const start = useEffectEvent(async (ended: () => boolean) => {
    if (!engineIsThere()) askForTiles(map, canvas.current!)
    const { startEngine } = await loadEngine()
    // The view may have closed while the code was loading; the empty function gives the cleanup
    // something to call all the same.
    if (ended() || !canvas.current) return () => {}
    return startEngine(canvas.current, map, {
      still,
      onTap: tap => tapped(tap),
      onLongPress: tap => pressed(tap),
      everyTapCounts: () => countsEvery(),
      onGraphics: areThere => setState(areThere ? 'running' : 'failed'),
    })
  })
  // The engine keeps the callbacks it was started with, so these look up the latest props at each
  // tap without a restart.
  const tapped = useEffectEvent((tap: MapTap) => onTap?.(tap))
  const pressed = useEffectEvent((tap: MapTap) => onLongPress?.(tap))
  const countsEvery = useEffectEvent(() => everyTapCounts)

  const tryAgain = () => {
    setState('loading')
    // Only the change counts: it runs the effect again, which ends the former engine.
    setTries(tries + 1)
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: another map and another try get an engine of their own
  useEffect(() => {
    let ended = false
    const started = start(() => ended)
    started.then(
      () => !ended && setState('running'),
      () => !ended && setState('failed'),
    )
    // The end function may not exist yet, so it is called through the promise; a failed start has
    // none.
    return () => {
      ended = true
      started.then(
        end => end(),
        () => {},
      )
    }
  }, [map, tries])

  return (
    <div className={styles.map}>
      <UnknownGround map={map} />
      <div ref={canvas} className={styles.canvas} />
      {state === 'running' && children}
      <MissingTiles map={map} />
      {state === 'loading' && <LoadingView text="正在加载地图..." />}
      {state === 'failed' && <FailedView message="地图无法显示，请重试" retry={tryAgain} />}
    </div>
  )
}
