import { addProtocol, Map as Engine, setMaxParallelImageRequests } from 'maplibre-gl'
import { convertCoordinates } from '../base/coordinates'
import { onceInFront } from '../platform/appState'
import { logDebug } from '../platform/log'
import { followContent } from './followContent'
import type { MapRenderer } from './MapRenderer'
import { type GestureHandlers, reportGestures } from './mapGestures'
import { startWorkers } from './mapWorkers'
import { tileForEngine } from './tiles/keptTiles'
import { RasterLayers } from './tiles/RasterLayers'

startWorkers()
addProtocol('kept', tileForEngine)
// All tiles of a view at once: most come from the phone, and the browser lets the others queue by itself.
setMaxParallelImageRequests(48)

const coveredInterval = 400

/**
 * Below another page the map draws seldom, just often enough to fetch its tiles. Else the browser would collect frames
 * that nobody sees, and the map would stand still afterwards until they are done.
 */
function restWhileCovered(engine: Engine) {
  const draw = engine.triggerRepaint.bind(engine)
  let waiting = false
  engine.triggerRepaint = () => {
    if (!engine.getContainer().closest('[inert]')) return draw()
    if (waiting) return
    waiting = true
    setTimeout(() => {
      waiting = false
      draw()
    }, coveredInterval)
  }
}

/** Milliseconds in which phones give an app in front its graphics back; some never do. */
const patience = 5000

/** Starts the engine of one map in an element; gives the way to end it. */
export function startEngine(
  container: HTMLElement,
  map: MapRenderer,
  options: { still: boolean; onGraphics: (areThere: boolean) => void } & GestureHandlers,
): () => void {
  const { still, onGraphics, ...handlers } = options
  const center = convertCoordinates(map.camera.center, map.system)
  const rasters = new RasterLayers()
  const engine = new Engine({
    container,
    style: rasters.startWith(map.content.tiles()),
    center: [center.lng, center.lat],
    zoom: map.camera.zoom,
    attributionControl: false,
    // North stays up, as there is no button to turn the map back.
    dragRotate: false,
    touchPitch: false,
    keyboard: false,
    boxZoom: false,
    dragPan: !still,
    scrollZoom: !still,
    doubleClickZoom: !still,
    touchZoomRotate: !still,
    clickTolerance: 8,
    locale: { 'Map.Title': '地图' },
  })
  engine.touchZoomRotate.disableRotation()
  restWhileCovered(engine)
  // Tiles that do not come leave gaps, which fill as soon as the network is back.
  engine.on('error', () => logDebug('地图瓦片没有取到'))
  reportGestures(engine, map, handlers)
  const letDoubleTapsZoom = () => {
    if (!still && !handlers.everyTapCounts()) engine.doubleClickZoom.enable()
    else engine.doubleClickZoom.disable()
  }
  engine.on('touchstart', letDoubleTapsZoom)
  engine.on('mousedown', letDoubleTapsZoom)
  let unfollow = () => {}
  engine.once('style.load', () => {
    unfollow = followContent(map, engine, rasters)
  })
  let waiting: ReturnType<typeof setTimeout> | undefined
  let end = () => {
    clearTimeout(waiting)
    unfollow()
    engine.remove()
  }
  // Phones take the graphics away from an app in the background. Whatever changes until they are back would leave this
  // engine without a picture, and the map knows all that another one needs.
  engine.once('webglcontextlost', () => {
    unfollow()
    onceInFront(() => {
      waiting = setTimeout(onGraphics, patience, false)
    })
  })
  engine.once('webglcontextrestored', () => {
    end()
    onGraphics(true)
    end = startEngine(container, map, options)
  })
  return () => end()
}
