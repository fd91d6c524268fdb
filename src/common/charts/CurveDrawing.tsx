/*
 * Draws the part of an hour curve that doesn't follow the finger: tinted margins, the host's
 * backdrop, grid, line and marks, in that order, so that the marks lie on top. Every position
 * comes from the `CurveScale` handed in, which keeps grid, line and marks in step. The host draws
 * its moving marker separately, over this.
 */
import { memo, type ReactNode } from 'react'
import { hourText } from '../hourWindow'
import { CurveLabel } from './CurveLabel'
import { CurveLine, type LineLook } from './CurveLine'
import { axisHeight, axisTicks, type CurveScale } from './curvePlot'

/**
 * `text` is also the React key, so the marks of one curve need different texts.
 */
export interface CurveMark {
  hour: number
  value: number
  text: string
  below?: boolean
}

export interface DrawingProps extends LineLook {
  /** Of the axis on the right. */
  tickText: (value: number) => string
  /** Hours that are written below; those after 24 are the next day's. */
  hourLabels: readonly number[]
  marks?: CurveMark[]
  /** Drawn behind the line. */
  children?: (scale: CurveScale) => ReactNode
}

/** Stays as it is while a finger moves, as long as its host hands in the same things. */
export const CurveDrawing = memo(({ scale, ...props }: DrawingProps & { scale: CurveScale }) => {
  // The three tinted areas meet without overlapping; where two overlapped, the tint would look
  // darker.
  const { left, right, bottom, axis } = scale.plot
  return (
    <>
      <g fill="var(--accent)" opacity={0.05}>
        <rect width={left} height={bottom + axisHeight} />
        <rect x={right} width={axis} height={bottom + axisHeight} />
        <rect x={left} y={bottom} width={right - left} height={axisHeight} />
      </g>
      {props.children?.(scale)}
      <Axes scale={scale} tickText={props.tickText} hourLabels={props.hourLabels} />
      <CurveLine {...props} scale={scale} />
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
  // Hour 26 is placed as 26, beyond midnight, but written as 2; 24 itself stays 24.
  const { left, right, top, bottom, axis } = scale.plot
  return (
    <g stroke="var(--text-tertiary)" strokeWidth={0.8}>
      <line x1={left} x2={right} y1={bottom} y2={bottom} opacity={0.36} />
      {axisTicks(scale.range).map(tick => (
        <g key={tick}>
          <path d={`M${left},${scale.y(tick)}H${right}`} strokeDasharray="4 4" opacity={0.3} />
          <CurveLabel scale={scale} x={right + axis / 2} y={scale.y(tick)} text={tickText(tick)} axis />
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
            text={hourText(hour > 24 ? hour - 24 : hour)}
            axis
          />
        </g>
      ))}
    </g>
  )
}

function Mark({
  scale,
  hour,
  value,
  text,
  below,
  colour,
}: CurveMark & { scale: CurveScale; colour: string }) {
  // `CurveLabel` holds the text inside the plot. At text size 12, a point 5 units below the top
  // asks for a label at top - 9 and gets top + 8, close over its dot.
  const [x, y] = [scale.x(hour), scale.y(value)]
  return (
    <>
      <circle cx={x} cy={y} r={4.3} fill={colour} stroke="white" strokeWidth={1.8} />
      <CurveLabel scale={scale} x={x} y={below ? y + 14 : y - 14} text={text} />
    </>
  )
}
