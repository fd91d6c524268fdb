/** What the bubble over a chart says. */
export interface ChartTip {
  heading: string
  rows: { colour: string; label: string; value: string }[]
}

/** Only texts go in, so nothing that a name contains can act as markup. */
function drawTip({ heading, rows }: ChartTip): HTMLElement {
  const box = document.createElement('div')
  box.append(element('b', heading))
  for (const { colour, label, value } of rows) {
    const row = element('div', '')
    row.append(dot(colour), `${label}: `, element('b', value))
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
function besideFinger([x = 0]: number[], _points: unknown, _bubble: unknown, _box: unknown, sizes: Sizes) {
  const { contentSize, viewSize } = sizes
  return [x < viewSize[0] / 2 ? x + 12 : x - contentSize[0] - 12, 2]
}

/** As much as matters here of how the chart library describes a point. */
interface RawPoint {
  dataIndex: number
}

/** The tooltip of all charts, with texts from `tip`. */
export function tooltipOption(tip: (index: number) => ChartTip, textSize: number) {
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
    // It stays with the finger.
    transitionDuration: 0,
    formatter: ([point]: RawPoint[]) => (point ? drawTip(tip(point.dataIndex)) : ''),
  }
}
