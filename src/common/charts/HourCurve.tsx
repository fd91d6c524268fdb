import { observer } from 'mobx-react-lite'
import { useMemo } from 'react'
import { EmptyView } from '../loading/loadStateViews'
import { CurveDrawing, type DrawingProps } from './CurveDrawing'
import {
  axisRoom,
  axisTicks,
  CurveScale,
  type HourPoint,
  hasValues,
  plotOf,
  rangeOf,
  type ScaleOptions,
} from './curvePlot'
import { usePicking } from './usePicking'

interface Props extends DrawingProps, ScaleOptions {
  /** What the curve is of, for those who cannot see it. */
  label: string
  points: HourPoint[]
  /** The hour that is marked; it may lie between two points. */
  marked: number
  /** Gets any hour between the first point and the last. */
  onPick: (hour: number) => void
  /** In design units, as all lengths here. */
  height?: number
  /** What stands on another axis, which `children` draw on the left. */
  leftTexts?: readonly string[]
}

/** The drawing follows the width of its box. */
const width = 315

/** The course of a value over the hours of a day; a finger on it picks the hour. */
export const HourCurve = observer(({ label, points, marked, onPick, ...rest }: Props) => {
  const { margin, limits, holds, hours, height = 220, leftTexts, ...drawing } = rest
  const ticks = axisTicks(rangeOf(points, { margin, limits, holds }))
  const axis = axisRoom(ticks.map(drawing.tickText))
  const left = leftTexts && axisRoom(leftTexts)
  const scale = useMemo(
    () => new CurveScale(plotOf(width, height, axis, left), points, { margin, limits, holds, hours }),
    [points, margin, limits, holds, hours, height, axis, left],
  )
  const picking = usePicking(x => onPick(scale.hourAt(x)), width)
  if (points.length < 2) return null
  if (!hasValues(points)) return <EmptyView />

  return (
    <svg
      viewBox={`0 0 ${width} ${height}`}
      role="img"
      aria-label={label}
      style={{ display: 'block', width: '100%', touchAction: 'pan-y', userSelect: 'none' }}
      {...picking}
    >
      <CurveDrawing {...drawing} scale={scale} />
      <Marker scale={scale} hour={marked} colour={drawing.colour} />
    </svg>
  )
})

function Marker({ scale, hour, colour }: { scale: CurveScale; hour: number; colour: string }) {
  const x = scale.x(hour)
  const y = scale.line.at(x)
  return (
    <>
      <path
        d={`M${x},${scale.plot.top}V${scale.plot.bottom}`}
        stroke="var(--text-secondary)"
        strokeDasharray="4 4"
        opacity={0.56}
      />
      {y !== undefined && (
        <circle cx={x} cy={y} r={5.75} fill={colour} stroke="var(--text-secondary)" strokeWidth={2.5} />
      )}
    </>
  )
}
