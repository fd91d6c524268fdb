/** Pixels of the shorter side that a long screenshot keeps, so that its writing can be read. */
const readableSide = 1080
/** What a phone's browser can draw on. */
const mostPixels = 16_000_000

/** By which factor a photo shrinks so that its longer side has at most so many pixels, unless it is very long. */
export function sentScale(longer: number, width: number, height: number): number {
  const readable = Math.min(readableSide / Math.min(width, height), Math.sqrt(mostPixels / (width * height)))
  return Math.min(1, Math.max(longer / Math.max(width, height), readable))
}
