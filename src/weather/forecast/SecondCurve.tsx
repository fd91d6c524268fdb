import { CurveLabel } from '../../common/charts/CurveLabel'
import { axisTicks, CurveScale } from '../../common/charts/curvePlot'
import type { WeatherCurve } from './hourlyCurves'

interface Props {
  curve: WeatherCurve
  /** The scale of the curve in front. */
  front: CurveScale
  /** Stands on the left, unless both share the other one's. */
  hasAxis: boolean
}

/** What a weather chart shows beside its curve: a dashed line, or bars. */
export function SecondCurve({ curve, front, hasAxis }: Props) {
  const { points, colour, shape, unit, tickText } = curve
  const scale = new CurveScale(front.plot, points, curve.scale)
  const middle = scale.plot.left / 2
  return (
    <>
      {hasAxis && (
        <>
          <CurveLabel scale={scale} x={middle} y={unitHeight} text={unit} axis />
          {axisTicks(scale.range).map(tick => (
            <CurveLabel key={tick} scale={scale} x={middle} y={scale.y(tick)} text={tickText(tick)} axis />
          ))}
        </>
      )}
      {shape === 'bars' ? (
        <path d={barsOf(scale)} stroke={colour} strokeWidth={6} opacity={0.8} />
      ) : (
        <path d={scale.line.path} stroke={colour} strokeWidth={1.8} strokeDasharray="6 4" fill="none" />
      )}
    </>
  )
}

/** Where an axis names its unit, above its values. */
export const unitHeight = 10

const barsOf = (scale: CurveScale) =>
  scale.points
    .flatMap(({ hour, value = 0 }) => (value > 0 ? `M${scale.x(hour)},${scale.y(0)}V${scale.y(value)}` : []))
    .join('')
