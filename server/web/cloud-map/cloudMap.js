import { box, Clouds, hourMs } from './clouds.js'
import { Map as Engine, Marker, setWorkerUrl } from './maplibre-gl.mjs'

setWorkerUrl(new URL('maplibre-gl-worker.mjs', import.meta.url).href)

/** The server's time: a phone's clock may be days off. */
async function presentTime() {
  const request = { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(3000) }
  const answer = await fetch('.', request).catch(() => undefined)
  return Date.parse(answer?.headers.get('Date')) || Date.now()
}

const behind = (await presentTime()) - Date.now()
/** Hours since 1970: the present, and what the slider reaches. */
let now, first, last
readClock()

function readClock() {
  now = (Date.now() + behind) / hourMs
  first = Math.floor(now) - 6
  last = Math.floor(now) + 24
}
/** Hours of weather in a second of playing. */
const speed = 1.6

const [back, notice, clock, slider, playButton] = ['back', 'notice', 'clock', 'hours', 'play'].map(id =>
  document.getElementById(id),
)
const app = request => window.VelmarBridge.postMessage(JSON.stringify(request))

const ground = await (await fetch('ground.json')).json()
document.getElementById('credit').textContent = ground.sourcesNum ?? ''
document.body.classList.toggle('cloudless', !ground.hasClouds)

const map = new Engine({
  container: 'map',
  center: [118.09, 24.48],
  zoom: 5,
  minZoom: 4,
  maxZoom: 9,
  maxBounds: [box.west + 2, box.south + 2, box.east - 2, box.north - 2],
  attributionControl: false,
  dragRotate: false,
  touchPitch: false,
  style: {
    version: 8,
    sources: {
      ground: {
        type: 'raster',
        tiles: ground.tiles.map(address => (address.startsWith('/') ? location.origin + address : address)),
        tileSize: ground.tileSize,
        maxzoom: ground.zoomMax,
      },
      coasts: {
        type: 'raster',
        tiles: [`${location.origin}/tiles/coasts/{z}/{x}/{y}.png`],
        tileSize: 256,
        maxzoom: 9,
      },
    },
    // Darker and paler than the satellite pictures, so that the weather stands out.
    layers: [
      {
        id: 'ground',
        type: 'raster',
        source: 'ground',
        paint: { 'raster-saturation': -0.25, 'raster-brightness-max': 0.85 },
      },
      // Coasts and towns above the clouds tell where it rains.
      { id: 'coasts', type: 'raster', source: 'coasts', paint: { 'raster-fade-duration': 0 } },
    ],
  },
})
map.touchZoomRotate.disableRotation()

let clouds
let shown = now
let playing = false

function say(text = '') {
  notice.textContent = text
  notice.hidden = text === ''
}

/** Gives whether the hour's pictures are there. */
function show(hour) {
  shown = Math.min(last, Math.max(first, hour))
  slider.value = shown
  clock.value = clockText(shown)
  const complete = clouds?.show(shown) ?? false
  if (complete) say()
  return complete
}

/** Forecasts go by China's time, which is named to phones elsewhere. */
const zone = new Date().getTimezoneOffset() === -480 ? '' : '北京时间 '

function clockText(hour) {
  const dayOf = time => Math.floor((time + 8) / 24)
  const day = ['昨天', '今天', '明天'][dayOf(hour) - dayOf(now) + 1]
  const time = new Date((hour + 8) * hourMs).toISOString()
  const present = Math.abs(hour - now) < 0.1 ? ' 现在' : ''
  return `${zone}${day} ${time.slice(11, 15)}0${present}`
}

function play(on) {
  playing = on
  document.body.classList.toggle('playing', on)
  playButton.setAttribute('aria-label', on ? '暂停' : '播放')
  if (on) requestAnimationFrame(frame => step(frame, frame))
}

/** Stays at the hour that is shown while the next picture is on its way. */
function step(frame, before) {
  if (!playing) return
  const next = shown + ((frame - before) / 1000) * speed
  if (clouds?.picture(Math.min(last, Math.ceil(next)))) show(next >= last ? first : next)
  requestAnimationFrame(following => step(following, frame))
}

window.reciveLnglat = text => {
  const { latitude, longitude } = JSON.parse(text)
  const here = Object.assign(document.createElement('div'), { className: 'here' })
  new Marker({ element: here }).setLngLat([longitude, latitude]).addTo(map)
  map.jumpTo({ center: [longitude, latitude] })
}
window.reciveSystemInfo = text => {
  document.body.style.setProperty('--status-bar', `${JSON.parse(text).statusBarHeight}px`)
}

/** The page may stay open over night: what was "现在" moves on, unless somebody has chosen another hour. */
function followClock() {
  const wasNow = Math.abs(shown - now) < 0.1
  readClock()
  Object.assign(slider, { min: first, max: last })
  if (!playing) show(wasNow ? now : shown)
}

Object.assign(slider, { min: first, max: last })
setInterval(followClock, 60_000)
slider.addEventListener('input', () => {
  play(false)
  show(Number(slider.value))
})
playButton.addEventListener('click', () => play(!playing))
back.addEventListener('click', () => app({ goBack: true }))

say(ground.hasClouds ? '云图加载中…' : '暂无云图')
show(now)
if (ground.hasClouds)
  map.once('style.load', () => {
    clouds = new Clouds(map, {
      arrived: () => show(shown),
      failed: () => say('云图加载失败，请检查网络'),
    })
    show(shown)
  })
app({ getSystemInfo: true, getLocation: 'centre' })
