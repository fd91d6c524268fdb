export const clamp = (value: number, low: number, high: number) => Math.max(low, Math.min(high, value))

export const rounded = (value: number, decimals = 2) => Number(value.toFixed(decimals))

export const meanOf = (values: readonly number[]) =>
  values.reduce((sum, value) => sum + value, 0) / values.length

/** Of those that are known; missing when none is. */
export function greatest(values: readonly (number | undefined)[]): number | undefined {
  const known = values.filter(value => value !== undefined)
  return known.length > 0 ? Math.max(...known) : undefined
}

/** Degrees into 0 up to 360. */
export const normalizeHeading360 = (heading: number) => ((heading % 360) + 360) % 360

/** Where the value stands that is nearest to the wanted one: the first of equally near ones, 0 in an empty list. */
export function nearestIndex(values: readonly number[], wanted: number): number {
  const distances = values.map(value => Math.abs(value - wanted))
  return Math.max(0, distances.indexOf(Math.min(...distances)))
}
