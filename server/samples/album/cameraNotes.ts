/** What a camera writes into its photos. */
export interface CameraNotes {
  /** In seconds since 1970. */
  takenAt: number
  /** Where the photo was taken, in WGS-84. */
  position?: { lat: number; lng: number }
  /** The phone was held upright, so the stored picture lies on its side. */
  turned?: boolean
}

type Entry = [tag: number, type: keyof typeof sizes, values: number[]]

/** Bytes that one value of a type takes: text, short, long, and a fraction of two longs. */
const sizes = { 2: 1, 3: 2, 4: 4, 5: 8 }

const text = (value: string) => [...Buffer.from(`${value}\0`)]

/** A JPEG with the camera's notes behind its first mark. */
export function withCameraNotes(jpeg: Buffer, notes: CameraNotes): Buffer {
  const body = Buffer.concat([Buffer.from('Exif\0\0'), tiff(notes)])
  const head = Buffer.from([0xff, 0xe1, 0, 0])
  head.writeUInt16BE(body.length + 2, 2)
  return Buffer.concat([jpeg.subarray(0, 2), head, body, jpeg.subarray(2)])
}

function tiff({ takenAt, position, turned }: CameraNotes): Buffer {
  const [day = '', clock = ''] = new Date((takenAt + 8 * 3600) * 1000).toISOString().split(/[T.]/)
  const general: Entry[] = [
    [0x010f, 2, text('Ostrelle')],
    [0x0110, 2, text('Sample phone')],
    [0x0112, 3, [turned ? 6 : 1]],
  ]
  const photo: Entry[] = [
    [0x9003, 2, text(`${day.replaceAll('-', ':')} ${clock}`)],
    [0x9011, 2, text('+08:00')],
  ]
  const place: Entry[] = position
    ? [
        [1, 2, text(position.lat < 0 ? 'S' : 'N')],
        [2, 5, degrees(position.lat)],
        [3, 2, text(position.lng < 0 ? 'W' : 'E')],
        [4, 5, degrees(position.lng)],
      ]
    : []
  const start = 8
  const photoStart = start + lengthOf(general) + 24
  const placeStart = photoStart + lengthOf(photo)
  const pointers: Entry[] = [
    [0x8769, 4, [photoStart]],
    [0x8825, 4, [placeStart]],
  ]
  const header = Buffer.from([0x49, 0x49, 42, 0, start, 0, 0, 0])
  return Buffer.concat([
    header,
    table([...general, ...pointers], start),
    table(photo, photoStart),
    table(place, placeStart),
  ])
}

/** Degrees, minutes, and hundredths of seconds. */
function degrees(value: number): number[] {
  const hundredths = Math.round(Math.abs(value) * 360_000)
  return [Math.floor(hundredths / 360_000), 1, Math.floor(hundredths / 6000) % 60, 1, hundredths % 6000, 100]
}

const bytesOf = ([, type, values]: Entry) => (type === 5 ? values.length * 4 : values.length * sizes[type])

/** Values of more than four bytes lie behind their table. */
const lengthOf = (entries: Entry[]) =>
  6 + entries.reduce((sum, entry) => sum + 12 + (bytesOf(entry) > 4 ? bytesOf(entry) : 0), 0)

function table(entries: Entry[], start: number): Buffer {
  const bytes = Buffer.alloc(lengthOf(entries))
  let free = 6 + entries.length * 12
  bytes.writeUInt16LE(entries.length)
  entries.forEach((entry, index) => {
    const [tag, type, values] = entry
    const at = 2 + index * 12
    bytes.writeUInt16LE(tag, at)
    bytes.writeUInt16LE(type, at + 2)
    bytes.writeUInt32LE(type === 5 ? values.length / 2 : values.length, at + 4)
    const far = bytesOf(entry) > 4
    if (far) bytes.writeUInt32LE(start + free, at + 8)
    const width = type === 5 ? 4 : sizes[type]
    values.forEach((value, i) => {
      bytes.writeUIntLE(value, (far ? free : at + 8) + i * width, width)
    })
    if (far) free += bytesOf(entry)
  })
  return bytes
}
