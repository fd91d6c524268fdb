import { listOf, moment, optional, record, type Shape } from '../base/readers'

/** What the server tells of a day that isn't over, and what it will tell `later` instead. */
export const throughDay = <S extends Shape>(shape: S) => ({
  ...shape,
  later: optional(listOf(record({ ...shape, from: moment }))),
})

/** What holds at this moment; the phone may have kept the answer for hours. */
export function asOf<L extends { from: Date }>(
  { later, ...first }: Omit<L, 'from'> & { later?: L[] },
  now: Date,
): Omit<L, 'from'> {
  const { from, ...told } = later?.findLast(({ from }) => from <= now) ?? { ...(first as unknown as L) }
  return told
}
