/** 0 up to `from`, 1 beyond `to`, smooth between them; works downwards too. */
export function step(from: number, to: number, value: number): number {
  const t = (value - from) / (to - from)
  return t <= 0 ? 0 : t >= 1 ? 1 : t * t * (3 - 2 * t)
}

export const mix = (a: number, b: number, t: number) => a + (b - a) * t

/** From 0 to 1 without a bend at either end. */
export const ease = (t: number) => t * t * t * (t * (t * 6 - 15) + 10)
