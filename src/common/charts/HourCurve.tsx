import { useMemo } from 'react'
import { CurveDrawing, type DrawingProps } from './CurveDrawing'
import { CurveScale, type HourPoint, plotOf } from './curvePlot'
import { usePicking } from './usePicking'

interface Props extends DrawingProps {
  /** What the curve is of, for those who cannot see it. */
  label: string
  points: HourPoint[]
  selected: number
  onSelect: (index: number) => void
  /** Room above and below the line, as a share of its range. */
  margin?: number
  /** Between which values the axis stays: an index of 0 to 100 has no 150. */
  limits?: [least: number, most: number]
  /** In design units, as all lengths here. */
  height?: number
}

/** The drawing follows the width of its box. */
const width = 315

/** The course of a value over the hours of a day; a finger on it picks the hour. */
export function HourCurve({ label, points, selected, onSelect, ...rest }: Props) {
  const { margin = 0.42, limits, height = 220, ...drawing } = rest
  const scale = useMemo(
    () => new CurveScale(plotOf(width, height), points, margin, limits),
    [points, margin, limits, height],
  )
  const picking = usePicking(x => onSelect(scale.indexAt(x)), width)
  if (points.length < 2) return null

  return (
    <svg
      viewBox={`0 0 ${width} ${height}`}
      role="img"
      aria-label={label}
      style={{ display: 'block', width: '100%', touchAction: 'pan-y', userSelect: 'none' }}
      {...picking}
    >
      <CurveDrawing {...drawing} scale={scale} />
      <Marker scale={scale} index={selected} colour={drawing.colour} />
    </svg>
  )
}

function Marker({ scale, index, colour }: { scale: CurveScale; index: number; colour: string }) {
  const point = scale.points[index]
  if (!point) return null
  const x = scale.x(point.hour)
  return (
    <>
      <path
        d={`M${x},${scale.plot.top}V${scale.plot.bottom}`}
        stroke="var(--text-secondary)"
        strokeDasharray="4 4"
        opacity={0.56}
      />
      {point.value !== undefined && (
        <circle
          cx={x}
          cy={scale.y(point.value)}
          r={5.75}
          fill={colour}
          stroke="var(--text-secondary)"
          strokeWidth={2.5}
        />
      )}
    </>
  )
}
