import { convertCoordinates, type Gcj02, wgs84 } from '../common/coordinates'
import { randomId } from '../common/randomId'
import { smallerImage } from '../platform/pictures/smallerImage'

/** A photo in hand. Its file says nothing of place, time and camera: what is needed of them stands beside it. */
export interface PhotoInfo {
  /** Under which it goes up. */
  id: string
  file: Blob
  /** Where it was taken, to a metre. */
  position?: Gcj02
  takenAt: Date
}

type Noted = Partial<Pick<PhotoInfo, 'position' | 'takenAt'>>

/** Takes a photo in hand. Fails when it cannot be read; `known` holds before what the camera has noted. */
export async function takePhoto(original: Blob, known: Noted = {}): Promise<PhotoInfo> {
  const noted = await cameraNotes(original)
  const stored = original instanceof File ? new Date(original.lastModified) : new Date()
  return { takenAt: stored, ...noted, ...known, id: randomId(), file: await smallerImage(original) }
}

/** What the camera has written into a photo; nothing of it counts as a fault of the photo. */
async function cameraNotes(photo: Blob): Promise<Noted> {
  try {
    const { load } = await import('exifreader')
    const { exif, gps } = await load(await photo.arrayBuffer(), { expanded: true, async: true })
    const takenAt = timeOf(exif?.DateTimeOriginal?.description, exif?.OffsetTimeOriginal?.description)
    const position = positionOf(gps?.Latitude, gps?.Longitude)
    return { ...(takenAt && { takenAt }), ...(position && { position }) }
  } catch {
    return {}
  }
}

/** Cameras without a fix write 0, 0. */
export function positionOf(lat?: number, lng?: number): Gcj02 | undefined {
  if (!Number.isFinite(lat) || !Number.isFinite(lng) || (lat === 0 && lng === 0)) return undefined
  const shifted = convertCoordinates(wgs84(lat!, lng!), 'gcj02')
  const rounded = (degrees: number) => Number(degrees.toFixed(5))
  return { ...shifted, lat: rounded(shifted.lat), lng: rounded(shifted.lng) }
}

/** "2026:05:01 06:12:40", by the clock of the phone unless an offset stands beside it. */
function timeOf(text = '', offset = ''): Date | undefined {
  const parts = /^(\d{4}):(\d\d):(\d\d) (\d\d:\d\d:\d\d)/.exec(text)
  if (!parts) return undefined
  const [, year, month, day, clock] = parts
  const zone = /^[+-]\d\d:\d\d$/.test(offset) ? offset : ''
  const time = new Date(`${year}-${month}-${day}T${clock}${zone}`)
  return Number.isNaN(time.getTime()) ? undefined : time
}
