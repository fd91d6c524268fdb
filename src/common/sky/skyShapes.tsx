/** What the sky pictures are put together from, on a square of 48 units. */

export const inks = {
  sun: '#ffab1f',
  moon: '#f4bf45',
  cloud: '#b7c8dc',
  darkCloud: '#71869e',
  rain: '#2383f0',
  snow: '#3fb3e3',
  wind: '#3c9aa8',
  sand: '#c08a45',
}

/**
 * For `Sun` and `Moon` this is the centre, for `Cloud` the middle of its flat base.
 */
interface Spot {
  x: number
  y: number
}

interface SunProps extends Spot {
  /**
   * Scales the strokes too: at 0.72 a ray 4 wide becomes 2.88.
   */
  size?: number
  colour?: string
  /** Rays between the usual ones, so that a cloud covers whole ones only. */
  turned?: boolean
}

export function Sun({ x, y, size = 1, colour = inks.sun, turned = false }: SunProps) {
  // The transforms work from right to left: the sun turns about its own centre, is scaled, and
  // only then moved. Rays stand 45 degrees apart, so 22.5 puts them halfway between.
  return (
    <g
      transform={`translate(${x} ${y}) scale(${size}) rotate(${turned ? 22.5 : 0})`}
      fill={colour}
      stroke={colour}
    >
      <circle r="9.5" stroke="none" />
      <path
        d="M0-15v-4M0 15v4M-15 0h-4M15 0h4M-10.6-10.6l-2.9-2.9M10.6-10.6l2.9-2.9M-10.6 10.6l-2.9 2.9M10.6 10.6l2.9 2.9"
        strokeWidth="4"
        strokeLinecap="round"
      />
    </g>
  )
}

export function Moon({ x, y, size = 1 }: Spot & { size?: number }) {
  return (
    <path
      transform={`translate(${x} ${y}) scale(${size})`}
      d="M3.5-15.5a13 13 0 0 0 12 19A16 16 0 1 1 3.5-15.5z"
      fill={inks.moon}
    />
  )
}

/** Stands on `y`; a pale edge parts it from what lies behind. */
export function Cloud({ x, y, size = 1, colour = inks.cloud }: Spot & { size?: number; colour?: string }) {
  // The edge is painted before the fill, so only its outer half shows: 1.2 units at size 1.
  return (
    <path
      transform={`translate(${x} ${y}) scale(${size})`}
      d="M-11.5 0a8 8 0 0 1-1.1-15.9A12 12 0 0 1 10-18.3 9.3 9.3 0 0 1 11.5 0z"
      fill={colour}
      stroke="#fff"
      strokeWidth="2.4"
      paintOrder="stroke"
    />
  )
}

/**
 * Takes only the x of each drop's top; all start at 35 and end at 42, shifted 2.4 to the left.
 */
export function Drops({ at }: { at: number[] }) {
  return (
    <path
      d={at.map(x => `M${x} 35l-2.4 7`).join('')}
      stroke={inks.rain}
      strokeWidth="4.2"
      strokeLinecap="round"
    />
  )
}

export function Flakes({ at }: { at: [x: number, y: number][] }) {
  // Three strokes of about equal length cross at the given point: 9.2 upright, and two slanted
  // ones of 8 by 4.6, which is also about 9.2.
  return (
    <path
      d={at
        .map(([x, y]) => `M${x} ${y - 4.6}v9.2M${x - 4} ${y - 2.3}l8 4.6M${x + 4} ${y - 2.3}l-8 4.6`)
        .join('')}
      stroke={inks.snow}
      strokeWidth="2.3"
      strokeLinecap="round"
    />
  )
}

/** Level streaks of mist or dust, longest first. */
export function Streaks({ rows, colour }: { rows: [x1: number, x2: number, y: number][]; colour: string }) {
  // Round caps add 2 units at either end, so a row from 8 to 40 covers 6 to 42.
  return (
    <path
      d={rows.map(([x1, x2, y]) => `M${x1} ${y}H${x2}`).join('')}
      stroke={colour}
      strokeWidth="4"
      strokeLinecap="round"
    />
  )
}

export function Dots({
  at,
  colour,
  radius = 2.4,
}: {
  /**
   * No place may occur twice, since the pair serves as the React key.
   */
  at: [x: number, y: number][]
  colour: string
  radius?: number
}) {
  return (
    <g fill={colour}>
      {at.map(([x, y]) => (
        <circle key={`${x},${y}`} cx={x} cy={y} r={radius} />
      ))}
    </g>
  )
}

/** Two gusts that curl up at their ends. */
export function Gusts({ colour }: { colour: string }) {
  // Unlike the straight strokes, these curls enclose an area, which SVG would fill without
  // `fill="none"`.
  return (
    <path
      d="M5 18h23a6 6 0 1 0-6-6M5 27h32a6 6 0 1 1-6 6"
      stroke={colour}
      strokeWidth="4"
      strokeLinecap="round"
      strokeLinejoin="round"
      fill="none"
    />
  )
}
