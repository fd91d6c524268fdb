import { isDay } from '../../base/chinaTime'
import { convertCoordinates, type Position, type System } from '../../base/coordinates'
import { listOf, map, record, text } from '../../base/readers'
import { fetchReply } from '../../net/fetchReply'
import { deployment } from '../../platform/deployment'
import { tileAddress } from '../../shared/mapSource'

/** An earlier picture of a place from above. */
const readHistoryFrame = record({
  id: text,
  /** Of the picture: 2017-11-12. */
  date: map(text, date => (isDay(date) ? date : undefined)),
  tileUrl: tileAddress,
})
export type HistoryFrame = NonNullable<ReturnType<typeof readHistoryFrame>>

/** The pictures of a place, the oldest first, in the coordinate system of the map. Only our own server has any. */
export async function fetchHistoryFrames(place: Position, system: System, signal: AbortSignal) {
  if (!deployment.ownServer) return []
  const { lat, lng } = convertCoordinates(place, 'gcj02')
  const asked = new URLSearchParams({ lat: lat.toFixed(4), lon: lng.toFixed(4), coordinateType: system })
  const { body } = await fetchReply(`${deployment.webHost}/tiles/history?${asked}`, { signal })
  const frames = listOf(readHistoryFrame)(body) ?? []
  return frames.toSorted((a, b) => a.date.localeCompare(b.date))
}
