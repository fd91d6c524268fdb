import { clamp } from '../../base/numbers'

/** A point of the palette, both from 0 to 1: the hue runs to the right, the saturation down. */
interface PalettePoint {
  x: number
  y: number
}

/** Always in full brightness, as "#rrggbb". */
export function paletteColorAt({ x, y }: PalettePoint): string {
  const hue = clamp(x, 0, 1) * 6
  const saturation = clamp(y, 0, 1)
  const part = (shift: number) => {
    const share = clamp(Math.abs(((hue + shift) % 6) - 3) - 1, 0, 1)
    return Math.round(255 * (1 - saturation * (1 - share)))
  }
  return `#${[part(0), part(4), part(2)].map(value => value.toString(16).padStart(2, '0')).join('')}`
}

/** Where a colour lies when its brightness is left out. */
export function palettePointOf(colour: string): PalettePoint {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map(at => Number.parseInt(colour.slice(at, at + 2), 16))
  const most = Math.max(red, green, blue)
  const range = most - Math.min(red, green, blue)
  if (range === 0) return { x: 0, y: 0 }
  const sixth =
    most === red
      ? ((green - blue) / range + 6) % 6
      : most === green
        ? (blue - red) / range + 2
        : (red - green) / range + 4
  return { x: sixth / 6, y: range / most }
}
