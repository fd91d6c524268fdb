export interface XY {
  x: number
  y: number
}

/**
 * A smooth line through points from left to right. Between two neighbours it only rises or only falls, so that it
 * turns at a point or nowhere (M. Steffen, 1990). What is drawn and what is read off are the same line.
 */
export class SmoothLine {
  private readonly slopes: number[]

  constructor(readonly points: readonly XY[]) {
    const steps = points.slice(1).map((to, i) => steepness(points[i]!, to))
    const inner = steps.slice(1).map((after, i) => {
      const [from, at, to] = [points[i]!, points[i + 1]!, points[i + 2]!]
      return innerSlope(steps[i]!, after, at.x - from.x, to.x - at.x)
    })
    const outer = (step = 0, next = step) => 2 * step - next
    this.slopes = [outer(steps[0], inner[0]), ...inner, outer(steps.at(-1), inner.at(-1))]
  }

  /** Missing beyond the ends. */
  at(x: number): number | undefined {
    const { points, slopes } = this
    const right = points.findIndex((point, i) => i > 0 && point.x >= x)
    const [from, to] = [points[right - 1], points[right]]
    if (!from || !to || x < from.x) return undefined
    const width = to.x - from.x
    const t = (x - from.x) / width
    return (
      from.y * (1 + 2 * t) * (1 - t) ** 2 +
      to.y * t ** 2 * (3 - 2 * t) +
      width * t * (1 - t) * (slopes[right - 1]! * (1 - t) - slopes[right]! * t)
    )
  }

  /** For an SVG drawing. */
  get path(): string {
    const { points, slopes } = this
    const first = points[0]
    if (!first) return ''
    const bends = points.slice(1).map((to, i) => {
      const from = points[i]!
      const third = (to.x - from.x) / 3
      const leaving = { x: from.x + third, y: from.y + slopes[i]! * third }
      const arriving = { x: to.x - third, y: to.y - slopes[i + 1]! * third }
      return `C${pair(leaving)} ${pair(arriving)} ${pair(to)}`
    })
    return `M${pair(first)}${bends.join('')}`
  }
}

const steepness = (from: XY, to: XY) => (to.y - from.y) / (to.x - from.x || 1)

/** That of a parabola through the three points, but 0 where the line turns, and never so steep that it overshoots. */
function innerSlope(before: number, after: number, widthBefore: number, widthAfter: number): number {
  if (before * after <= 0) return 0
  const parabola = (before * widthAfter + after * widthBefore) / (widthBefore + widthAfter)
  return Math.sign(before) * Math.min(2 * Math.abs(before), 2 * Math.abs(after), Math.abs(parabola))
}

const pair = ({ x, y }: XY) => `${x.toFixed(2)},${y.toFixed(2)}`
