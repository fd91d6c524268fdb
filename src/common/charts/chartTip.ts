/** One value under the finger. */
export interface ChartPoint {
  series: string
  colour: string
  x: number
  value: number
}

/** What the bubble over a chart says. */
export interface ChartTip {
  heading: string
  rows: { colour?: string; label: string; value: string }[]
}

/** The chart library's own description of a point, as far as it matters here. */
interface RawPoint {
  seriesName?: string
  color?: unknown
  value?: unknown
}

function readPoint({ seriesName = '', color, value }: RawPoint): ChartPoint[] {
  const [x, y] = Array.isArray(value) ? value : []
  if (typeof x !== 'number' || typeof y !== 'number') return []
  return [{ series: seriesName, colour: typeof color === 'string' ? color : '', x, value: y }]
}

/** Only texts go in, so nothing that a name contains can act as markup. */
function drawTip({ heading, rows }: ChartTip): HTMLElement {
  const box = document.createElement('div')
  box.append(element('b', heading))
  for (const { colour, label, value } of rows) {
    const row = element('div', '')
    if (colour) row.append(dot(colour))
    row.append(`${label}: `, element('b', value))
    box.append(row)
  }
  return box
}

function element(tag: string, text: string): HTMLElement {
  const made = document.createElement(tag)
  made.textContent = text
  return made
}

function dot(colour: string): HTMLElement {
  const made = element('span', '')
  Object.assign(made.style, {
    display: 'inline-block',
    width: '0.08rem',
    height: '0.08rem',
    marginRight: '0.05rem',
    borderRadius: '50%',
    background: colour,
  })
  return made
}

interface Sizes {
  contentSize: [width: number, height: number]
  viewSize: [width: number, height: number]
}

/** At the top and on the roomier side, where the bubble hides least of the chart. */
function besideFinger([x]: [x: number, y: number], ...rest: [unknown, unknown, unknown, Sizes]) {
  const { contentSize, viewSize } = rest[3]
  return [x < viewSize[0] / 2 ? x + 12 : x - contentSize[0] - 12, 2]
}

/** The tooltip of all charts, with texts from `tip`. */
export function tooltipOption(tip: (points: ChartPoint[]) => ChartTip, textSize: number) {
  return {
    trigger: 'axis',
    confine: true,
    appendToBody: false,
    backgroundColor: 'rgba(249,252,255,0.96)',
    borderColor: 'rgba(155,182,210,0.8)',
    borderWidth: 1,
    padding: [8, 10],
    textStyle: { color: '#1f2a37', fontSize: textSize },
    position: besideFinger,
    formatter: (raw: RawPoint | RawPoint[]) => {
      const points = [raw].flat().flatMap(readPoint)
      return points.length === 0 ? '' : drawTip(tip(points))
    },
  }
}
