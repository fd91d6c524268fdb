/** How many screen pixels a length of the 375-wide design canvas takes: for canvases and map styles. */
export function designUnits(length: number): number {
  return (length * Number.parseFloat(getComputedStyle(document.documentElement).fontSize)) / 100
}
