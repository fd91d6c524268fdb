const width = 120
const height = 26
const foot = 0.94 * height
const top = -0.42 * height

/** Where the sun's way is at a share of the day. */
function along(share: number): [x: number, y: number] {
  const rest = 1 - share
  return [
    2 * rest * share * (width / 2) + share * share * width,
    (rest * rest + share * share) * foot + 2 * rest * share * top,
  ]
}

/** The first part of a quadratic curve is one itself. */
const passed = (share: number) =>
  `M0 ${foot}Q${(share * width) / 2} ${foot + share * (top - foot)} ${along(share).join(' ')}`

/** The sun on its way from rise to set. @param progress share of the daylight that has passed, 0 to 1 */
export function DaylightArc({ progress, colour }: { progress: number; colour: string }) {
  const [x, y] = along(progress)
  return (
    <svg viewBox={`0 0 ${width} ${height}`} width="100%" fill="none" overflow="visible">
      <path d={passed(1)} stroke="#d5dfea" strokeWidth="1.5" strokeDasharray="4 3" />
      <g fill="#d5dfea" opacity="0.85">
        <circle cy={foot} r="1.7" />
        <circle cx={width} cy={foot} r="1.7" />
      </g>
      {progress > 0.001 && <path d={passed(progress)} stroke={colour} strokeWidth="2" opacity="0.75" />}
      <g fill={colour}>
        <circle cx={x} cy={y} r="4.2" opacity="0.22" />
        <circle cx={x} cy={y} r="2.4" />
      </g>
    </svg>
  )
}
