import { readWgs84, type Wgs84 } from '../../base/coordinates'

/** What a camera writes into its photos. */
export interface CameraNotes {
  takenAt?: Date
  position?: Wgs84
}

/** Nothing that is odd about the notes counts as a fault of the photo. */
export async function readCameraNotes(photo: Blob): Promise<CameraNotes> {
  try {
    const { load } = await import('exifreader')
    const { exif, gps } = load(await photo.arrayBuffer(), { expanded: true })
    return {
      takenAt: timeOf(exif?.DateTimeOriginal?.description, exif?.OffsetTimeOriginal?.description),
      position: readWgs84({ lat: gps?.Latitude, lng: gps?.Longitude }),
    }
  } catch {
    return {}
  }
}

/** "2026:05:01 06:12:40", by the clock of the phone unless an offset stands beside it. */
function timeOf(text = '', offset = ''): Date | undefined {
  const [, year, month, day, clock] = /^(\d{4}):(\d\d):(\d\d) (\d\d:\d\d:\d\d)/.exec(text) ?? []
  const zone = /^[+-]\d\d:\d\d$/.test(offset) ? offset : ''
  return possibleTime(new Date(`${year}-${month}-${day}T${clock}${zone}`))
}

/** The years on whose first day a camera begins when its clock was never set. */
const firstYears = [1970, 1980, 2000]

/** Nothing where the camera's clock must have been wrong, as for the future. */
export function possibleTime(time?: Date, now = Date.now()): Date | undefined {
  if (!time || !(time.getTime() <= now)) return undefined
  const isFirstDay = time.getMonth() === 0 && time.getDate() === 1
  return isFirstDay && firstYears.includes(time.getFullYear()) ? undefined : time
}
