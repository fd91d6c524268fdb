/** What the class of a water is judged by; the rest is only measured. */
interface JudgedValues {
  ph?: number
  /** mg/L, as are all below. */
  oxygen?: number
  permanganate?: number
  ammoniaNitrogen?: number
  phosphorus?: number
  /** Counts in lakes and reservoirs only. */
  nitrogen?: number
}

/** The most that each class from Ⅰ to Ⅴ allows, by the national standard for surface water GB 3838-2002. */
const most = {
  permanganate: [2, 4, 6, 10, 15],
  ammoniaNitrogen: [0.15, 0.5, 1, 1.5, 2],
  phosphorus: { river: [0.02, 0.1, 0.2, 0.3, 0.4], lake: [0.01, 0.025, 0.05, 0.1, 0.2] },
  nitrogen: [0.2, 0.5, 1, 1.5, 2],
}
const leastOxygen = [7.5, 6, 5, 3, 2]

const classWithin = (value: number | undefined, bounds: number[]) =>
  value === undefined ? 1 : 1 + bounds.filter(bound => value > bound).length

/** The worst value decides: 1 to 5, and 6 for what is below every class. */
export function waterClass(values: JudgedValues, water: 'river' | 'lake'): number {
  const { ph = 7, oxygen, permanganate, ammoniaNitrogen, phosphorus, nitrogen } = values
  return Math.max(
    ph < 6 || ph > 9 ? 6 : 1,
    oxygen === undefined ? 1 : 1 + leastOxygen.filter(bound => oxygen < bound).length,
    classWithin(permanganate, most.permanganate),
    classWithin(ammoniaNitrogen, most.ammoniaNitrogen),
    classWithin(phosphorus, most.phosphorus[water]),
    water === 'lake' ? classWithin(nitrogen, most.nitrogen) : 1,
  )
}
