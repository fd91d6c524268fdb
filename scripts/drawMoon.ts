/** Draws the full moon of the moon page: `npx tsx scripts/drawMoon.ts`. Only needed when it shall look different. */
import { writeFileSync } from 'node:fs'
import { createCanvas } from '@napi-rs/canvas'

const size = 540
const radians = Math.PI / 180

type Vector = [x: number, y: number, z: number]

/** Seen from the earth: x to the right, y up, z towards us. */
const onSphere = (latitude: number, longitude: number): Vector => [
  Math.cos(latitude * radians) * Math.sin(longitude * radians),
  Math.sin(latitude * radians),
  Math.cos(latitude * radians) * Math.cos(longitude * radians),
]
const dot = (a: Vector, b: Vector) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]
const degreesApart = (a: Vector, b: Vector) => Math.acos(Math.min(1, Math.max(-1, dot(a, b)))) / radians

const smooth = (from: number, to: number, value: number) => {
  const t = Math.min(1, Math.max(0, (value - from) / (to - from)))
  return t * t * (3 - 2 * t)
}
const hash = (x: number, y: number, z: number) => {
  const value = Math.sin(x * 127.1 + y * 311.7 + z * 74.7) * 43758.5453
  return value - Math.floor(value)
}

/** Smooth random values from 0 to 1. */
function noise([x, y, z]: Vector): number {
  const [cellX, cellY, cellZ] = [Math.floor(x), Math.floor(y), Math.floor(z)]
  let sum = 0
  for (const [i, j, k] of corners) {
    const weight = [x - cellX, y - cellY, z - cellZ]
      .map((part, axis) => ([i, j, k][axis] ? smooth(0, 1, part) : 1 - smooth(0, 1, part)))
      .reduce((product, part) => product * part)
    sum += weight * hash(cellX + i, cellY + j, cellZ + k)
  }
  return sum
}
const corners = [0, 1].flatMap(i => [0, 1].flatMap(j => [0, 1].map(k => [i, j, k] as const)))

function rough(at: Vector, scale: number, octaves = 4): number {
  let [sum, weight] = [0, 0.5]
  for (let i = 0; i < octaves; i++, weight /= 2) {
    const grain = scale * 2 ** i
    sum += weight * noise([at[0] * grain + 9, at[1] * grain + 17, at[2] * grain + 31])
  }
  return sum / (1 - 0.5 ** octaves)
}

/** The dark plains, as circles: latitude, longitude, radius in degrees, darkness. */
const plains: [latitude: number, longitude: number, radius: number, darkness: number][] = [
  [33, -16, 18.5, 0.9], // Mare Imbrium
  [28, 17.5, 10.8, 0.92], // Mare Serenitatis
  [9, 30, 12.5, 1], // Mare Tranquillitatis
  [4, 38, 9, 0.95],
  [0, 25, 7, 0.8],
  [1, 46, 6, 0.85],
  [-8, 33, 4.5, 0.7],
  [17, 59, 7.3, 1], // Mare Crisium
  [-3, 51, 9.5, 0.85], // Mare Fecunditatis
  [-13, 53, 7, 0.7],
  [-15.5, 35, 5.8, 0.85], // Mare Nectaris
  [23, 26, 4.5, 0.8],
  [14, 4, 5, 0.55], // Mare Vaporis
  [7, -31, 9.5, 0.72], // Mare Insularum
  [19, -55, 14, 0.92], // Oceanus Procellarum
  [37, -54, 12.5, 0.82],
  [2, -49, 12, 0.82],
  [14, -38, 7, 0.7],
  [-16, -29, 6, 0.7],
  [-9, -40, 8, 0.72],
  [-11, -23, 7.5, 0.78], // Mare Cognitum
  [-21, -15, 10.5, 0.78], // Mare Nubium
  [-24.5, -38.5, 6.6, 0.95], // Mare Humorum
  [3, 1, 4, 0.4], // Sinus Medii
  [11, -9, 4.8, 0.6], // Sinus Aestuum
  [55, -32, 4.2, 0.6], // Mare Frigoris, a chain
  [57, -20, 4.2, 0.62],
  [58, -8, 4, 0.62],
  [57, 5, 4, 0.6],
  [55, 18, 4, 0.55],
  [53, 30, 3.6, 0.5],
  [51.6, -9.4, 1.9, 1], // Plato
  [-5.5, -68.3, 3.2, 1], // Grimaldi
  [1, 86, 5, 0.6], // Mare Smythii
  [13, 86, 4.5, 0.5], // Mare Marginis
  [57, 80, 4, 0.55], // Mare Humboldtianum
]

/** Young craters with bright rays: how far these reach in degrees, how bright the crater is. */
const rayCraters: [latitude: number, longitude: number, radius: number, reach: number, light: number][] = [
  [-43.3, -11.4, 2.2, 62, 0.4], // Tycho
  [9.6, -20, 1.9, 15, 0.32], // Copernicus
  [8.1, -38, 1.1, 9, 0.3], // Kepler
  [23.7, -47.4, 1.2, 8, 0.5], // Aristarchus
  [16.1, 46.8, 0.9, 8, 0.34], // Proclus
  [-8.9, 61, 2.2, 9, 0.2], // Langrenus
  [-32.5, 54.2, 1.4, 14, 0.25], // Stevinus
  [73.4, -10.1, 1.4, 15, 0.24], // Anaxagoras
  [16.3, 16, 0.8, 5, 0.3], // Menelaus
  [-11, -41, 0.7, 5, 0.2],
]

const plainCentres = plains.map(([latitude, longitude]) => onSphere(latitude, longitude))
const rayCentres = rayCraters.map(([latitude, longitude]) => onSphere(latitude, longitude))

/** Old craters, denser in the southern highlands. */
const craters = Array.from({ length: 900 }, (_, i) => {
  const latitude = Math.asin(hash(i, 1, 2) * 2 - 1) / radians
  const centre = onSphere(latitude, hash(i, 3, 4) * 190 - 95)
  return { centre, radius: 0.5 + 3.4 * hash(i, 5, 6) ** 5, depth: latitude < -10 ? 1 : 0.5 }
})

function darknessOf(at: Vector): number {
  // The same grain at every shore makes bays and capes instead of circles.
  const shore = (rough(at, 4, 6) - 0.5) * 24
  const light = plains.reduce((left, [, , radius, darkness], i) => {
    const inside =
      1 - smooth(-1.8, 1.8, degreesApart(at, plainCentres[i]!) - radius + shore * Math.min(1, radius / 7))
    return left * (1 - inside * darkness)
  }, 1)
  return 1 - light
}

function raysOf(at: Vector): number {
  return rayCraters.reduce((sum, [, , radius, reach, light], i) => {
    const centre = rayCentres[i]!
    const distance = degreesApart(at, centre)
    if (distance > reach * 1.4) return sum
    const east: Vector = [centre[2], 0, -centre[0]]
    const bearing = Math.atan2(at[1] - centre[1] * dot(at, centre), dot(at, east))
    const beams = smooth(0.42, 0.78, noise([Math.cos(bearing) * 5 + i * 7, Math.sin(bearing) * 5, i]))
    const rays = beams * (1 - smooth(0, reach, distance)) * (0.5 + 0.5 * rough(at, 14, 2))
    const crater = 1 - smooth(radius * 0.7, radius * 2.6, distance)
    return sum + light * (0.62 * rays + 0.5 * crater)
  }, 0)
}

/** The light falls from the front, so old craters show by little more than their rims. */
function cratersOf(at: Vector): number {
  let sum = 0
  for (const { centre, radius, depth } of craters) {
    const near = dot(at, centre)
    if (near < 0.995) continue
    const ring = Math.acos(Math.min(1, near)) / radians / radius
    if (ring > 1.5) continue
    const side = (at[0] - centre[0] + centre[1] - at[1]) / (radius * radians)
    const wall = Math.exp(-(((ring - 0.92) / 0.2) ** 2))
    sum += depth * (0.032 * wall * (1 - side * 1.1) - 0.028 * (1 - smooth(0.5, 0.95, ring)))
  }
  return sum
}

function brightnessAt(at: Vector): number {
  const dark = darknessOf(at)
  const highland = 0.86 + 0.34 * (rough(at, 6, 6) - 0.5) + 0.12 * (rough(at, 40, 2) - 0.5)
  const plain = 0.44 + 0.34 * (rough(at, 4, 5) - 0.5)
  const ground = highland * (1 - dark) + plain * dark
  return (ground + raysOf(at) * 0.85 + cratersOf(at) * (1 - dark * 0.7)) * (0.62 + 0.38 * at[2] ** 0.45)
}

const canvas = createCanvas(size, size)
const context = canvas.getContext('2d')
const image = context.createImageData(size, size)
for (let row = 0; row < size; row++) {
  for (let column = 0; column < size; column++) {
    const [x, y] = [((column + 0.5) / size) * 2 - 1, 1 - ((row + 0.5) / size) * 2]
    const outside = Math.hypot(x, y)
    // Beyond the limb goes on what lies at it: the app cuts the disc out.
    const shrink = Math.min(1, 0.999 / outside)
    const at: Vector = [x * shrink, y * shrink, Math.sqrt(Math.max(0, 1 - (outside * shrink) ** 2))]
    const light = Math.min(1, brightnessAt(at)) * 255
    image.data.set([light, light * 0.975, light * 0.925, 255], (row * size + column) * 4)
  }
}
context.putImageData(image, 0, 0)
writeFileSync(new URL('../src/tides/moon/full-moon.webp', import.meta.url), canvas.toBuffer('image/webp', 82))
