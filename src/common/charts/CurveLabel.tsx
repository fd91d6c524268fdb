import { observer } from 'mobx-react-lite'
import { clamp } from '../../base/numbers'
import { curveTextSize, curveTextWidth } from './chartText'
import type { CurveScale } from './curvePlot'

interface Props {
  scale: CurveScale
  /** The middle of the text, which moves aside to stay in sight. */
  x: number
  y: number
  text: string
  /** Stands in the room of an axis instead of the plot. */
  axis?: boolean
}

/** Text in a drawing of design units, in the user's text size. */
export const CurveLabel = observer(({ scale, x, y, text, axis }: Props) => {
  const size = curveTextSize()
  const half = curveTextWidth(text) / 2
  const { left, right, top, bottom, axis: axisWidth } = scale.plot
  const middle = clamp(x, (axis ? 0 : left) + half + 2, right + (axis ? axisWidth : 0) - half - 2)
  return (
    <text
      x={middle}
      y={axis ? y : clamp(y, top + size / 2 + 2, bottom - size / 2 - 2)}
      fontSize={size}
      fontWeight={axis ? 600 : 700}
      fill="var(--text-secondary)"
      stroke="none"
      textAnchor="middle"
      dominantBaseline="central"
    >
      {text}
    </text>
  )
})
