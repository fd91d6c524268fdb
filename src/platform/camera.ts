import { inTime } from './inTime'
import { logWarning } from './log'
import { watchTurn } from './orientation'
import { frameOf, pixelsOf } from './pictures/lookIntoVideo'
import { turnPicture } from './pictures/smallerImage'

export interface Camera {
  id: string
  name: string
}

export interface Size {
  width: number
  height: number
}

/** Whether photos are taken with light: when it is dark, always, or never. `on` also keeps the light on meanwhile. */
export type FlashMode = 'auto' | 'on' | 'off'

/** A camera that is on. */
export interface LiveCamera {
  /** What it sees; for the page to show. */
  picture: HTMLVideoElement
  /** Of its next photo as the phone is held now; a guess, as browsers are not exact about it. */
  photoSize(): Size
  hasLight: boolean
  canFocus: boolean
  setLight(lit: boolean): Promise<void>
  /** On a point of the picture, both from 0 to 1. */
  focusOn(x: number, y: number): Promise<void>
  takePhoto(flash: FlashMode): Promise<Blob>
  /** What it sees at this moment, small enough to be looked through several times a second. */
  frame(): ImageData
}

/** What the browser's own types leave out. */
type Abilities = MediaTrackCapabilities & { torch?: boolean; focusMode?: string[] }
type Wishes = MediaTrackConstraintSet & {
  torch?: boolean
  focusMode?: string
  pointsOfInterest?: { x: number; y: number }[]
  resizeMode?: string
}

/** A page that came over the network without encryption may not use the camera by itself. */
export const hasLivePicture = () => navigator.mediaDevices !== undefined

/** Those that look away from the user first, and of several the main one. */
export async function findCameras(): Promise<Camera[]> {
  const devices = await navigator.mediaDevices.enumerateDevices()
  return devices
    .filter(({ kind }) => kind === 'videoinput')
    .map(({ deviceId, label }) => ({ id: deviceId, name: label }))
    .sort(
      (a, b) =>
        rank(a) - rank(b) ||
        // "后置相机" has no words for wide angles and zooms.
        a.name.length - b.name.length ||
        a.name.localeCompare(b.name, undefined, { numeric: true }),
    )
}

const rank = ({ name }: Camera) => (/back|rear|后/i.test(name) ? 0 : /front|user|前/i.test(name) ? 2 : 1)

interface Opening {
  /** Photos want the sharpest picture that there is; codes are read from any. */
  photos: boolean
  /** When the camera goes away by itself: unplugged, or taken by another app. */
  lost: () => void
  /** The camera goes off with it, also when it is not quite on yet. */
  signal: AbortSignal
}

const noAnswer = '相机没有响应'
const openingTime = 20_000
const shotTime = 8000

export async function openCamera(id: string, { photos, lost, signal }: Opening): Promise<LiveCamera> {
  const tooLate = new AbortController()
  const wanted = AbortSignal.any([signal, tooLate.signal])
  try {
    return await inTime(open(id, { photos, lost, signal: wanted }), openingTime, noAnswer)
  } catch (error) {
    tooLate.abort()
    throw error
  }
}

async function open(id: string, { photos, lost, signal }: Opening): Promise<LiveCamera> {
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { ...pictureSize, ...(id && { deviceId: { exact: id } }) },
  })
  const picture = document.createElement('video')
  const close = () => {
    for (const track of stream.getTracks()) track.stop()
    picture.srcObject = null
  }
  signal.addEventListener('abort', close)
  try {
    signal.throwIfAborted()
    const track = stream.getVideoTracks()[0]!
    const capture = photos ? await photoCapture(track) : undefined
    if (photos) await sharpen(track, capture)
    await play(picture, stream)
    track.addEventListener('ended', lost)
    const abilities: Abilities = track.getCapabilities?.() ?? {}
    const wish = (wishes: Wishes) => track.applyConstraints({ advanced: [wishes] })
    const turn = photos ? watchTurn(signal) : () => 0
    const looksAtUser = track.getSettings().facingMode === 'user'
    const photo = (flash: FlashMode) =>
      capture?.take(flash).catch(() => sharpFrameOf(picture)) ?? sharpFrameOf(picture)
    return {
      picture,
      photoSize: () => turnedLike(picture, capture?.size),
      hasLight: abilities.torch === true || capture?.flashes.includes('flash') === true,
      canFocus: abilities.focusMode?.includes('single-shot') === true,
      setLight: lit => (abilities.torch ? wish({ torch: lit }) : Promise.resolve()),
      focusOn: (x, y) => wish({ pointsOfInterest: [{ x, y }], focusMode: 'single-shot' }),
      async takePhoto(flash) {
        // Browsers turn photos like the display, which stays upright when the phone lies on its side.
        const left = turn()
        const taken = await photo(flash)
        return left === 0 ? taken : turnPicture(taken, looksAtUser ? left : 360 - left)
      },
      frame: pixelsOf(picture, 1280),
    }
  } catch (error) {
    close()
    throw error
  }
}

/**
 * Sharp on any phone, and not so large that showing it makes the phone hot. Without "none" the browser cuts the
 * picture to these proportions, and a photo has more on it than the user saw.
 */
const pictureSize = { width: { ideal: 1920 }, height: { ideal: 1440 }, resizeMode: 'none' }

interface PhotoCapture {
  size: Size
  flashes: string[]
  take(flash: FlashMode): Promise<Blob>
}

const fillLight: Record<FlashMode, FillLightMode> = { auto: 'auto', on: 'flash', off: 'off' }

/** Photos as the camera itself takes them, sharper than a frame of the moving picture; not every browser can. */
async function photoCapture(track: MediaStreamTrack): Promise<PhotoCapture | undefined> {
  if (!('ImageCapture' in globalThis)) return undefined
  try {
    const camera = new ImageCapture(track)
    const { imageWidth, imageHeight, fillLightMode } = await inTime(
      camera.getPhotoCapabilities(),
      3000,
      noAnswer,
    )
    const size = { width: imageWidth?.max ?? 0, height: imageHeight?.max ?? 0 }
    const flashes: string[] = fillLightMode ?? []
    return {
      size,
      flashes,
      take: flash =>
        inTime(
          camera.takePhoto({
            ...(size.width && size.height && { imageWidth: size.width, imageHeight: size.height }),
            ...(flashes.includes(fillLight[flash]) && { fillLightMode: fillLight[flash] }),
          }),
          shotTime,
          noAnswer,
        ),
    }
  } catch (error) {
    logWarning('相机不支持直接拍照', error)
    return undefined
  }
}

/** Where photos are frames of the moving picture, as on a computer, it has to be as large as the camera can. */
async function sharpen(track: MediaStreamTrack, capture?: PhotoCapture) {
  const { width = 0, height = 0 } = track.getSettings()
  const { width: widths, height: heights } = track.getCapabilities?.() ?? {}
  if (capture && longSide(capture.size) > Math.max(width, height)) return
  const largest = { width: { ideal: widths?.max }, height: { ideal: heights?.max }, resizeMode: 'none' }
  if (widths?.max && heights?.max) await track.applyConstraints(largest).catch(() => undefined)
}

const longSide = ({ width, height }: Size) => Math.max(width, height)

async function play(picture: HTMLVideoElement, stream: MediaStream) {
  const ready = new Promise(resolve => picture.addEventListener('loadeddata', resolve, { once: true }))
  Object.assign(picture, { muted: true, playsInline: true, autoplay: true, srcObject: stream })
  // A page in the background does not play yet.
  picture.play().catch(() => undefined)
  await ready
}

/** A phone held upright still names its photos' sizes as if it lay on its side. */
function turnedLike({ videoWidth, videoHeight }: HTMLVideoElement, size?: Size): Size {
  if (!size?.width || !size.height) return { width: videoWidth, height: videoHeight }
  const [short, long] = [Math.min(size.width, size.height), longSide(size)]
  return videoWidth < videoHeight ? { width: short, height: long } : { width: long, height: short }
}

async function sharpFrameOf(picture: HTMLVideoElement): Promise<Blob> {
  const frame = await frameOf(picture, 0.95)
  if (!frame) throw new Error('相机没有画面')
  return frame
}
