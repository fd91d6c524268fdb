import { Map as Engine, Marker, setWorkerUrl } from './maplibre-gl.mjs'

setWorkerUrl(new URL('maplibre-gl-worker.mjs', import.meta.url).href)

const hourMs = 3_600_000
const now = Date.now() / hourMs
const [first, last] = [Math.floor(now) - 6, Math.floor(now) + 24]
/** Hours of weather in a second of playing. */
const speed = 1.6
/** Where the pictures lie, and how far weather wanders east in an hour: between two hours it glides on. */
const box = { west: 96, south: 10, east: 136, north: 50 }
const drift = 0.32

const find = id => document.getElementById(id)
const app = request => window.VelmarBridge.postMessage(JSON.stringify(request))

const canvas = document.createElement('canvas')
canvas.width = 1000
canvas.height = 1180
const pen = canvas.getContext('2d')
const pictures = new Map()
let shown = now
let playing = false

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
        tiles: [`${location.origin}/tiles/satellite/{z}/{x}/{y}.png`],
        tileSize: 256,
        maxzoom: 9,
      },
      clouds: {
        type: 'canvas',
        canvas,
        animate: false,
        coordinates: [
          [box.west, box.north],
          [box.east, box.north],
          [box.east, box.south],
          [box.west, box.south],
        ],
      },
    },
    layers: [
      {
        id: 'ground',
        type: 'raster',
        source: 'ground',
        paint: { 'raster-saturation': -0.25, 'raster-brightness-max': 0.85 },
      },
      { id: 'clouds', type: 'raster', source: 'clouds', paint: { 'raster-fade-duration': 0 } },
    ],
  },
})
map.touchZoomRotate.disableRotation()

/** The picture of an hour; nothing while it is on its way. */
function pictureOf(hour) {
  if (!pictures.has(hour)) {
    const picture = new Image()
    picture.onload = draw
    picture.onerror = () => {
      pictures.delete(hour)
      say('云图加载失败，请检查网络')
    }
    picture.src = `hours/${hour}.png`
    pictures.set(hour, picture)
  }
  const picture = pictures.get(hour)
  return picture.complete && picture.naturalWidth > 0 ? picture : undefined
}

/** Two hours blend into each other while both move on with the wind. */
function draw() {
  const hour = Math.min(Math.floor(shown), last - 1)
  const share = shown - hour
  const [before, after] = [pictureOf(hour), pictureOf(hour + 1)]
  if (!before && !after) return
  const degree = canvas.width / (box.east - box.west)
  pen.clearRect(0, 0, canvas.width, canvas.height)
  pen.globalCompositeOperation = 'lighter'
  for (const [picture, weight, shift] of [
    [before, after ? 1 - share : 1, share],
    [after, before ? share : 1, share - 1],
  ]) {
    if (!picture) continue
    pen.globalAlpha = weight
    pen.drawImage(picture, shift * drift * degree, 0, canvas.width, canvas.height)
  }
  find('notice').hidden = true
  const source = map.getSource('clouds')
  if (!source) return
  source.play()
  if (!playing) map.once('render', () => !playing && source.pause())
  map.triggerRepaint()
}

function show(hour) {
  shown = Math.min(last, Math.max(first, hour))
  find('hours').value = shown
  find('clock').value = clockText(new Date(shown * hourMs))
  draw()
}

function clockText(time) {
  const days = Math.round(
    (new Date(time).setHours(0, 0, 0, 0) - new Date().setHours(0, 0, 0, 0)) / (24 * hourMs),
  )
  const day = ['昨天', '今天', '明天'][days + 1]
  const minutes = String(Math.floor(time.getMinutes() / 10) * 10).padStart(2, '0')
  const note = Math.abs(time.getTime() / hourMs - now) < 0.1 ? ' 现在' : ''
  return `${day} ${String(time.getHours()).padStart(2, '0')}:${minutes}${note}`
}

function play(on) {
  playing = on
  document.body.classList.toggle('playing', on)
  find('play').setAttribute('aria-label', on ? '暂停' : '播放')
  if (!on) return
  let lastFrame = performance.now()
  const step = frame => {
    if (!playing) return
    // Waits for pictures that are still on their way.
    const next = shown + ((frame - lastFrame) / 1000) * speed
    lastFrame = frame
    if (pictureOf(Math.min(last, Math.ceil(next)))) show(next >= last ? first : next)
    requestAnimationFrame(step)
  }
  requestAnimationFrame(step)
}

function say(text) {
  find('notice').textContent = text
  find('notice').hidden = false
}

window.reciveLnglat = text => {
  const { latitude, longitude } = JSON.parse(text)
  const dot = document.createElement('div')
  dot.className = 'here'
  new Marker({ element: dot }).setLngLat([longitude, latitude]).addTo(map)
  map.jumpTo({ center: [longitude, latitude] })
}
window.reciveSystemInfo = text => {
  document.body.style.setProperty('--status-bar', `${JSON.parse(text).statusBarHeight}px`)
}

Object.assign(find('hours'), { min: first, max: last })
find('hours').addEventListener('input', event => {
  play(false)
  show(Number(event.target.value))
})
find('play').addEventListener('click', () => play(!playing))
find('back').addEventListener('click', () => app({ goBack: true }))
map.once('load', draw)
say('云图加载中…')
show(now)
app({ getSystemInfo: true, getLocation: 'centre' })
