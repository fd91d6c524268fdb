import { memo, type ReactNode, useId, useMemo } from 'react'
import { CurveLabel } from './CurveLabel'
import { axisTicks, CurveScale, type HourPoint, type HourWindow, smoothPath, windowSpans } from './hourCurve'
import { usePicking } from './usePicking'

export interface CurveMark {
  index: number
  text: string
  /** As far as there is room. */
  below?: boolean
}

interface DrawingProps {
  points: HourPoint[]
  colour: string
  /** The line is dashed up to this point and solid from there on. */
  dashedUpTo: number
  /** Where the present lies: what has passed is shaded. */
  passedUpTo: number
  /** These hours take a colour of their own. */
  windows?: HourWindow[]
  windowColour?: string
  /** Of the axis on the right. */
  tickText: (value: number) => string
  /** Hours that are written below. */
  hourLabels: readonly number[]
  marks?: CurveMark[]
  /** Drawn behind the line. */
  children?: (scale: CurveScale) => ReactNode
}

interface Props extends DrawingProps {
  selected: number
  onSelect: (index: number) => void
  /** Told when a finger begins and ends to pick. */
  onTouch?: (touching: boolean) => void
  /** Room above and below the line, as a share of its range. */
  margin?: number
  /** Between which values the axis stays: an index of 0 to 100 has no 150. */
  limits?: [least: number, most: number]
  /** In design units, as all lengths here: the drawing follows the width of its box. */
  width?: number
  height?: number
}

/** Right of the plot stand the values, below it the hours. */
const axisWidth = 34
const axisHeight = 24
const top = 8

/** The course of a value over the hours of a day; a finger on it picks the hour. */
export function HourCurve({ selected, onSelect, onTouch, margin = 0.42, limits, ...rest }: Props) {
  const { width = 315, height = 220, ...drawing } = rest
  const { points, colour } = drawing
  const scale = useMemo(() => {
    const plot = { left: 0, top, right: width - axisWidth, bottom: height - axisHeight }
    return new CurveScale(plot, points, margin, limits)
  }, [points, margin, limits, width, height])
  const picking = usePicking(x => onSelect(scale.indexAt(x)), width, onTouch)
  if (points.length < 2) return null

  return (
    <svg
      viewBox={`0 0 ${width} ${height}`}
      style={{ display: 'block', width: '100%', touchAction: 'pan-y', userSelect: 'none' }}
      {...picking}
    >
      <Drawing {...drawing} scale={scale} />
      <Marker scale={scale} index={selected} colour={colour} />
    </svg>
  )
}

/** Stays as it is while a finger moves, as long as its host hands in the same things. */
const Drawing = memo(({ scale, ...props }: DrawingProps & { scale: CurveScale }) => {
  const { right, bottom } = scale.plot
  return (
    <>
      <g fill="var(--accent)" opacity={0.05}>
        <rect x={right} width={axisWidth} height={bottom + axisHeight} />
        <rect y={bottom} width={right} height={axisHeight} />
      </g>
      {props.children?.(scale)}
      <Axes scale={scale} tickText={props.tickText} hourLabels={props.hourLabels} />
      <Line {...props} scale={scale} />
      {props.marks?.map(mark => (
        <Mark key={mark.text} {...mark} scale={scale} colour={props.colour} />
      ))}
    </>
  )
})

interface AxesProps {
  scale: CurveScale
  tickText: (value: number) => string
  hourLabels: readonly number[]
}

function Axes({ scale, tickText, hourLabels }: AxesProps) {
  const { left, right, bottom } = scale.plot
  const ticks = axisTicks(scale.range)
  return (
    <g stroke="var(--text-tertiary)" strokeWidth={0.8}>
      <line x1={left} x2={right} y1={bottom} y2={bottom} opacity={0.36} />
      {ticks.map((tick, i) => (
        <g key={tick}>
          {i > 0 && i < 3 && (
            <path d={`M${left},${scale.y(tick)}H${right}`} strokeDasharray="4 4" opacity={0.3} />
          )}
          <CurveLabel scale={scale} x={right + axisWidth / 2} y={scale.y(tick)} text={tickText(tick)} axis />
        </g>
      ))}
      {hourLabels.map(hour => (
        <g key={hour}>
          <path d={`M${scale.x(hour)},${top}V${bottom}`} strokeDasharray="4 4" opacity={0.26} />
          <path d={`M${scale.x(hour)},${bottom + 1}v3`} opacity={0.45} />
          <CurveLabel
            scale={scale}
            x={scale.x(hour)}
            y={bottom + 13}
            text={`${String(hour).padStart(2, '0')}:00`}
            axis
          />
        </g>
      ))}
    </g>
  )
}

function Line({ scale, ...props }: DrawingProps & { scale: CurveScale }) {
  const id = useId()
  const { points, colour, windows = [], windowColour = colour } = props
  const { bottom, right } = scale.plot
  const shape = useMemo(() => {
    const line = scale.line()
    const curve = smoothPath(line)
    return { curve, area: `${curve}L${line.at(-1)?.x},${bottom}L${line[0]?.x},${bottom}Z` }
  }, [scale, bottom])
  const spans = useMemo(() => windowSpans(points, windows), [points, windows])
  const xOf = (index: number) => scale.x(points[index]?.hour ?? 0)
  if (shape.curve === '') return null

  const layers = (stroke: string, width: number) => (
    <>
      <path d={shape.area} fill={`url(#${id}-${stroke === colour ? 'line' : 'window'})`} />
      <g fill="none" stroke={stroke} strokeWidth={width} strokeLinecap="round">
        <path d={shape.curve} clipPath={`url(#${id}-past)`} strokeDasharray="7 5.5" opacity={0.8} />
        <path d={shape.curve} clipPath={`url(#${id}-ahead)`} />
      </g>
    </>
  )
  return (
    <>
      <defs>
        <Fade id={`${id}-line`} colour={colour} />
        <Fade id={`${id}-window`} colour={windowColour} />
        <Columns id={`${id}-past`} spans={[[-4, xOf(props.dashedUpTo)]]} />
        <Columns id={`${id}-ahead`} spans={[[xOf(props.dashedUpTo), right + 4]]} />
        <Columns id={`${id}-windows`} spans={spans.map(([from, to]) => [xOf(from), xOf(to)])} />
      </defs>
      <rect y={top} width={xOf(props.passedUpTo)} height={bottom - top} fill="var(--accent)" opacity={0.07} />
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

function Mark({ scale, index, text, below, colour }: CurveMark & { scale: CurveScale; colour: string }) {
  const point = scale.points[index]
  if (point?.value === undefined) return null
  const [x, y] = [scale.x(point.hour), scale.y(point.value)]
  const under = below && y + 22 < scale.plot.bottom
  return (
    <>
      <circle cx={x} cy={y} r={4.3} fill={colour} stroke="white" strokeWidth={1.8} />
      <CurveLabel scale={scale} x={x} y={under ? y + 16 : y - 15} text={text} />
    </>
  )
}

function Marker({ scale, index, colour }: { scale: CurveScale; index: number; colour: string }) {
  const point = scale.points[index]
  if (!point) return null
  const x = scale.x(point.hour)
  return (
    <>
      <path
        d={`M${x},${top}V${scale.plot.bottom}`}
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
