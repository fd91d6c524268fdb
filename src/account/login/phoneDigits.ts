/** The eleven digits of a number as people paste it: with spaces, dashes and the country's "+86" or "0086". */
export function phoneDigits(typed: string): string {
  const digits = typed.replace(/\D/g, '')
  return (digits.length > 11 ? digits.replace(/^(00)?86/, '') : digits).slice(0, 11)
}
