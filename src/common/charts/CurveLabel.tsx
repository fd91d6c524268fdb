import { observer } from 'mobx-react-lite'
import { clamp } from '../../base/numbers'
import { chartTextScale } from './chartText'
import { axisWidth, type CurveScale } from './curvePlot'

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
  const size = 12 * chartTextScale()
  const half = widthOf(text, size) / 2
  const { left, right, top, bottom } = scale.plot
  const middle = clamp(x, left + half + 2, right + (axis ? axisWidth : 0) - half - 2)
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

/** Near enough to keep a label inside: Chinese characters are square, digits about half as wide. */
function widthOf(text: string, size: number): number {
  return [...text].reduce((width, character) => width + (character > '\u2e80' ? size : size * 0.56), 0)
}
