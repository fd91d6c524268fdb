/*
 * Draws a dashed arc from sunrise to sunset in the curve's own scale, with both times as labels
 * and a glowing sun at its present place. The arc is part of a circle whose centre lies below the
 * ground line, and the sun is placed by its angle from the top of that circle.
 */
import { CurveLabel } from '../../common/charts/CurveLabel'
import type { CurveScale } from '../../common/charts/curvePlot'

interface Props {
  scale: CurveScale
  /** "06:12" */
  sun?: { sunrise?: string; sunset?: string }
  /** Hour of the day; missing when the day is another. */
  now?: number
}

/** The sun's way over the day, drawn behind the curve. Sunrise and sunset are written beside the hours. */
export function SunArc({ scale, sun, now }: Props) {
  const [rise, set] = [hourOf(sun?.sunrise), hourOf(sun?.sunset)]
  // Draws nothing if a time is missing or unreadable, or if sunset doesn't come after sunrise.
  if (!sun?.sunrise || !sun.sunset || rise === undefined || set === undefined || rise >= set) return null
  const ground = scale.plot.bottom - 1
  const [from, to] = [scale.x(rise), scale.x(set)]
  const half = (to - from) / 2
  // Too narrow for an arc.
  if (half < 6) return null

  // A radius above half the width keeps the arc flatter than a semicircle. For half = 100 it is
  // 130, the centre lies about 83 below the ground, and spread is about 50 degrees.
  const radius = Math.max(half * 1.3, 32)
  const depth = Math.sqrt(Math.max(1, radius ** 2 - half ** 2))
  const spread = Math.atan2(half, depth)
  const sunIsUp = now !== undefined && now >= rise && now <= set
  // Runs evenly from -spread at sunrise to +spread at sunset. With the sun up from 6 to 18, 9
  // o'clock gives -0.5 of spread, halfway up the left side.
  const angle = sunIsUp ? spread * ((2 * (now - rise)) / (set - rise) - 1) : 0
  return (
    <>
      <path
        d={`M${from},${ground}A${radius},${radius} 0 0 1 ${to},${ground}`}
        fill="none"
        stroke="var(--text-tertiary)"
        strokeWidth={1.6}
        strokeLinecap="round"
        strokeDasharray="2.5 4.5"
        opacity={0.4}
      />
      {[from, to].map(x => (
        <circle key={x} cx={x} cy={ground} r={1.8} fill="var(--text-tertiary)" opacity={0.6} />
      ))}
      <CurveLabel scale={scale} x={from} y={ground + 14} text={sun.sunrise} axis />
      <CurveLabel scale={scale} x={to} y={ground + 14} text={sun.sunset} axis />
      {sunIsUp && (
        <g
          transform={`translate(${from + half + radius * Math.sin(angle)} ${ground + depth - radius * Math.cos(angle)})`}
          fill="#ffc74a"
        >
          <circle r={10} opacity={0.16} />
          <circle r={7.2} opacity={0.25} />
          <circle r={4.8} />
        </g>
      )}
    </>
  )
}

/**
 * "06:12" becomes 6.2. Text behind the minutes is ignored.
 */
function hourOf(clock: string | undefined): number | undefined {
  const parts = /^(\d{1,2}):(\d{2})/.exec(clock ?? '')
  return parts ? Number(parts[1]) + Number(parts[2]) / 60 : undefined
}
