import 'maplibre-gl/dist/maplibre-gl.css'
import { Map as Engine, type StyleSpecification, setWorkerUrl } from 'maplibre-gl'
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url'

/** What the app's own map is measured against: the same engine on the same tiles, and nothing else. */
setWorkerUrl(workerUrl)
const { style, center, zoom } = JSON.parse(decodeURIComponent(location.hash.slice(1))) as {
  style: StyleSpecification
  center: [number, number]
  zoom: number
}
const engine = new Engine({ container: 'map', attributionControl: false, style, center, zoom })
engine.once('load', () => performance.mark('map-complete'))
