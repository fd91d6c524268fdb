import 'maplibre-gl/dist/maplibre-gl.css'
import { Map as Engine, setWorkerUrl } from 'maplibre-gl'
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url'
import { convertCoordinates } from '../common/coordinates'
import { logDebug } from '../platform/log'
import { followContent } from './followContent'
import type { MapRenderer } from './MapRenderer'

setWorkerUrl(workerUrl)

export interface Gestures {
  scroll?: boolean
  zoom?: boolean
}

/** Starts the engine of one map in an element; gives the way to end it. */
export function startEngine(
  container: HTMLElement,
  map: MapRenderer,
  { scroll = true, zoom = true }: Gestures = {},
): { engine: Engine; end: () => void } {
  const { center, zoom: startZoom } = map.camera
  const { lng, lat } = convertCoordinates(center, map.system)
  const engine = new Engine({
    container,
    style: { version: 8, sources: {}, layers: [] },
    center: [lng, lat],
    zoom: startZoom,
    attributionControl: false,
    // North stays up: nothing on the screen would lead back to it.
    dragRotate: false,
    touchPitch: false,
    pitchWithRotate: false,
    dragPan: scroll,
    scrollZoom: zoom,
    doubleClickZoom: zoom,
    touchZoomRotate: zoom,
    keyboard: false,
    boxZoom: false,
    clickTolerance: 8,
    fadeDuration: 150,
  })
  engine.touchZoomRotate.disableRotation()
  // Tiles that do not come leave gaps, which fill as soon as the network is back.
  engine.on('error', () => logDebug('地图引擎: 有瓦片没有取到'))
  let unfollow = () => {}
  engine.once('style.load', () => {
    unfollow = followContent(map, engine)
  })
  return {
    engine,
    end: () => {
      unfollow()
      engine.remove()
    },
  }
}
