/** A chart's filling that changes its colour from top to foot. */
export function gradient(top: string, foot: string) {
  const colorStops = [
    { offset: 0, color: top },
    { offset: 1, color: foot },
  ]
  return { type: 'linear', x: 0, y: 0, x2: 0, y2: 1, colorStops }
}
