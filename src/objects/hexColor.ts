import type { Reader } from '../base/readers'

/** "#" and six upper-case digits, from any spelling of a colour; how opaque it is does not count. */
export const canonicalHexColor: Reader<string> = value => {
  const digits = String(value ?? '')
    .trim()
    .replaceAll('#', '')
  if (!/^([0-9a-f]{2})?[0-9a-f]{6}$/i.test(digits)) return undefined
  return `#${digits.slice(-6).toUpperCase()}`
}
