import { calls } from './calls'

/** Where the phones of tests stand, as satellites tell it and as this server's maps have it: 580 m apart. */
const phone = {
  satellites: { lat: 24.4545, lon: 118.0745 },
  maps: { lat: 24.45185, lon: 118.07947 },
}

const whole = /^\d+$/
/** Of a position that the phone may not know. */
const degrees = /^(\d{1,3}(\.\d+)?)?$/

/** How fields are written. Times are milliseconds. */
const formats: Record<string, RegExp> = {
  lat: degrees,
  lon: degrees,
  currentPage: /^[1-9]\d*$/,
  zoom: whole,
  limit: whole,
  dayType: /^(7|30|365)$/,
  day: /^\d{4}-\d\d-\d\d$/,
  date: /^\d{8}$/,
  fishTime: /^\d{13}$/,
  addressOpen: /^[01]$/,
  release: /^(0|1|true|false)$/,
  shareFriends: /^(0|1|true|false)$/,
}

/** Photos whose address this server gave: they come back as it wrote them. */
const photoFields = ['fishList', 'fishPic', 'url']

/** What is wrong with a call, by the documents. */
export function complaintsOf(call: string, asked: URLSearchParams): string[] {
  const documented = calls[call]
  if (documented === undefined) return ['is unknown']
  return [
    ...wrongNames(documented, new Set(asked.keys())),
    ...wrongValues(call, asked),
    ...wrongSystem(call, asked),
  ]
}

/** Names of fields that are missing, and of those that nobody knows. */
function wrongNames(documented: string, sent: Set<string>): string[] {
  const names = documented.split(/\s+/).filter(Boolean)
  const missing = names.filter(name => !name.endsWith('?') && !sent.has(name)).map(name => `no ${name}`)
  const known = new Set(names.map(name => name.replace('?', '')))
  return [...missing, ...[...sent].filter(name => !known.has(name))]
}

const wrongValues = (call: string, asked: URLSearchParams) =>
  [...asked]
    .filter(([name, value]) => {
      const isWhole = photoFields.includes(name) && value.startsWith('http')
      // What is stored with the photo of a quick record tells seconds.
      const isInSeconds = call.endsWith('generateSignedUrl') && /^\d{10}$/.test(value)
      return isWhole || (!isInSeconds && formats[name]?.test(value) === false)
    })
    .map(pair => pair.join('='))

/** Only where fishing is banned, the server wants positions as satellites tell them. */
function wrongSystem(call: string, asked: URLSearchParams): string[] {
  const other = call.includes('banZone') ? phone.maps : phone.satellites
  const middle = (...names: string[]) => {
    const sides = names.flatMap(name => asked.get(name) || [])
    return sides.reduce((sum, side) => sum + Number(side), 0) / sides.length
  }
  const lat = middle('lat', 'minLat', 'maxLat')
  const lon = middle('lon', 'minLon', 'maxLon', 'minLng', 'maxLng')
  const isThere = Math.abs(lat - other.lat) < 0.0005 && Math.abs(lon - other.lon) < 0.0005
  return isThere ? [`${lat},${lon} in the wrong system`] : []
}
