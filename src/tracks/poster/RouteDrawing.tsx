import type { LatLng } from '../../common/drawings/placeRoute'
import { RouteThumbnail } from '../../common/drawings/RouteThumbnail'
import type { PlaybackPoint } from '../playback/playbackPoint'
import styles from './RouteDrawing.module.css'

/** Design units, between the texts of the poster. */
const room = { width: 330, height: 260 }
/** What a route of no width or height still gets. */
const least = 12

/** The line of a route in its true shape, in the middle of what it lies on. */
export function RouteDrawing({ points }: { points: readonly PlaybackPoint[] }) {
  const places = points.map(({ position, isKeyPoint }) => ({ ...position, begins: isKeyPoint }))
  const { width, height } = boxFor(places)
  return (
    <div className={styles.route}>
      <div style={{ width: `${width / 100}rem` }}>
        <RouteThumbnail points={places} width={width} height={height} />
      </div>
    </div>
  )
}

/** The thumbnail stretches a route to its box. */
function boxFor(points: readonly LatLng[]) {
  const latitudes = points.map(({ lat }) => lat)
  const eastward = span(points.map(({ lng }) => lng)) * Math.cos(((latitudes[0] ?? 0) * Math.PI) / 180)
  const northward = span(latitudes)
  const scale = Math.min(room.width / eastward, room.height / northward)
  return { width: Math.max(least, eastward * scale), height: Math.max(least, northward * scale) }
}

/** Degrees; never nothing. */
const span = (values: number[]) =>
  Math.max(
    0.00001,
    values.reduce((a, b) => Math.max(a, b), -360) - values.reduce((a, b) => Math.min(a, b), 360),
  )
