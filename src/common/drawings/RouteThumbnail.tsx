import { type LatLng, placeRoute } from './placeRoute'

interface Props {
  /** No line leads to a point that `begins` a new one. */
  points: readonly (LatLng & { begins?: boolean })[]
  /** Design units. */
  width: number
  height: number
}

/** The line of a route with its start and its end, north up; nothing while there is no line. */
export function RouteThumbnail({ points, width, height }: Props) {
  const line = placeRoute(points, width, height)
  const [start] = line
  const end = line.at(-1)
  if (!start || !end || line.length < 2) return null
  const path = line
    .map(
      ({ x, y }, index) =>
        `${index === 0 || points[index]?.begins ? 'M' : 'L'}${x.toFixed(1)} ${y.toFixed(1)}`,
    )
    .join('')
  return (
    <svg
      viewBox={`0 0 ${width} ${height}`}
      width="100%"
      fill="none"
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      <path d={path} stroke="#0a1926" strokeOpacity={0.65} strokeWidth={8} />
      <path d={path} stroke="#19b7a7" strokeOpacity={0.95} strokeWidth={5.2} />
      <g stroke="#ffffff" strokeOpacity={0.92} strokeWidth={2}>
        <circle cx={start.x} cy={start.y} r={5.6} fill="#19b7a7" />
        <circle cx={end.x} cy={end.y} r={5.6} fill="#f28d4e" />
      </g>
    </svg>
  )
}
