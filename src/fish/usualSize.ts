import { rounded } from '../base/numbers'

/** In kilograms. A guess needs only one decimal, but must not be 0. */
export const roughWeight = (kilograms: number) => Math.max(0.1, rounded(kilograms, 1))

interface Sizes {
  fishLength?: number
  fishWeight?: number
}

/** What a fish of this length weighs, as far as a usual one of its species tells. */
export function weightAt(length: number | undefined, usual: Sizes): number | undefined {
  const { fishLength, fishWeight } = usual
  if (!fishWeight) return undefined
  return length && fishLength ? fishWeight * (length / fishLength) ** 3 : fishWeight
}

/** How long a fish of this weight is, likewise. */
export function lengthAt(weight: number | undefined, usual: Sizes): number | undefined {
  const { fishLength, fishWeight } = usual
  if (!fishLength) return undefined
  return weight && fishWeight ? rounded(fishLength * Math.cbrt(weight / fishWeight), 1) : fishLength
}
