import { dayMs, halfHourOf, hourMs, midnightOf } from '../../src/base/chinaTime'
import { seconds } from '../answers'
import type { Outing } from '../world/bite/biteSituation'

/** At full hours recommended ones end, and between them the weather changes. */
const halfHour = hourMs / 2

/**
 * What is told of a day, with all that will be told `later` that day instead: a phone without a network shows the
 * answer for hours, and that about tomorrow the next morning.
 */
export function throughDay<T extends object>(
  { now, day }: Pick<Outing, 'now' | 'day'>,
  tell: (time?: Date) => T,
) {
  const present = tell(now)
  const later: (T & { from: number })[] = []
  const midnight = midnightOf(day)
  let last = JSON.stringify(present)
  for (
    let from = now ? (halfHourOf(now) + 1) * halfHour : midnight;
    from < midnight + dayMs;
    from += halfHour
  ) {
    // At half past itself the former hour's weather still holds.
    const told = tell(new Date(from + 1))
    const text = JSON.stringify(told)
    if (text !== last) later.push({ ...told, from: seconds(from) })
    last = text
  }
  return { ...present, later }
}
