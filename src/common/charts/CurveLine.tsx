import { useId } from 'react'
import type { HourWindow } from '../hourWindow'
import { type CurveScale, windowSpans } from './curvePlot'

export interface LineLook {
  colour: string
  /** The line is dashed up to this hour and solid from there on. */
  dashedUpTo: number
  /** Where the present lies: what has passed is shaded. */
  passedUpTo: number
  /** These hours take a colour of their own. */
  windows?: HourWindow[]
  windowColour?: string
}

/** The line with the area below it; dashed first, then solid, and in another colour within the windows. */
export function CurveLine({ scale, ...look }: LineLook & { scale: CurveScale }) {
  const id = useId()
  const { colour, windows = [], windowColour = colour } = look
  const { left, top, bottom, right } = scale.plot
  const { points, path: curve } = scale.line
  const [first, last] = [points[0], points.at(-1)]
  if (!first || !last) return null
  const area = `${curve}L${last.x},${bottom}L${first.x},${bottom}Z`
  const spans = windowSpans(scale.points, windows)

  const layers = (stroke: string, width: number) => (
    <>
      <path d={area} fill={`url(#${id}-${stroke === colour ? 'line' : 'window'})`} />
      <g fill="none" stroke={stroke} strokeWidth={width} strokeLinecap="round">
        <path d={curve} clipPath={`url(#${id}-past)`} strokeDasharray="7 5.5" opacity={0.8} />
        <path d={curve} clipPath={`url(#${id}-ahead)`} />
      </g>
    </>
  )
  return (
    <>
      <defs>
        <Fade id={`${id}-line`} colour={colour} />
        <Fade id={`${id}-window`} colour={windowColour} />
        <Columns id={`${id}-past`} spans={[[-4, scale.x(look.dashedUpTo)]]} />
        <Columns id={`${id}-ahead`} spans={[[scale.x(look.dashedUpTo), right + 4]]} />
        <Columns id={`${id}-windows`} spans={spans.map(([from, to]) => [scale.x(from), scale.x(to)])} />
      </defs>
      <rect
        x={left}
        y={top}
        width={scale.x(look.passedUpTo) - left}
        height={bottom - top}
        fill="var(--accent)"
        opacity={0.07}
      />
      {layers(colour, 3)}
      {spans.length > 0 && <g clipPath={`url(#${id}-windows)`}>{layers(windowColour, 3.4)}</g>}
    </>
  )
}

function Fade({ id, colour }: { id: string; colour: string }) {
  return (
    <linearGradient id={id} x1="0" x2="0" y1="0" y2="1">
      <stop offset="0" stopColor={colour} stopOpacity={0.22} />
      <stop offset="1" stopColor={colour} stopOpacity={0.04} />
    </linearGradient>
  )
}

/** Lets through what lies between these places. */
function Columns({ id, spans }: { id: string; spans: [from: number, to: number][] }) {
  return (
    <clipPath id={id}>
      {spans.map(([from, to]) => (
        <rect key={from} x={from} width={Math.max(0, to - from)} height="100%" />
      ))}
    </clipPath>
  )
}
