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
  const time = new Date(`${year}-${month}-${day}T${clock}${zone}`)
  return Number.isNaN(time.getTime()) ? undefined : time
}
