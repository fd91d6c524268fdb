import { dayMs, dayOf, midnightOf } from '../../src/base/chinaTime'
import { lately, type Selection, type SpeciesCount } from '../catches/Selection'
import { speciesOfId } from '../world/fish/fish'

export const nameOfSpecies = (id: string) => speciesOfId(id)?.name ?? ''

/** With today as the last of them. */
function lastDays(now: number): string[] {
  const today = midnightOf(dayOf(now))
  return Array.from({ length: lately }, (_, i) => dayOf(today - (lately - 1 - i) * dayMs))
}

/** How many of each species were caught on each of the last days, oldest first. */
export function dailyCatches(selection: Selection, now: number) {
  const dates = lastDays(now)
  return selection.perSpecies(lately).map(({ speciesId, total, days: counted }) => ({
    fishName: nameOfSpecies(speciesId),
    total,
    bestDate: bestOf(counted),
    dataList: dates.map(date => ({ date, count: countOn(date, counted) })),
  }))
}

/** The same of all species together. */
export function catchesPerDay(selection: Selection, now: number) {
  const counted = selection.perSpecies(lately).flatMap(({ days }) => days)
  return lastDays(now).map(date => ({ date, count: countOn(date, counted) }))
}

const countOn = (date: string, days: SpeciesCount['days']) =>
  days.filter(({ day }) => day === date).reduce((sum, { count }) => sum + count, 0)

const bestOf = (days: SpeciesCount['days']) =>
  days.reduce((best, each) => (each.count > best.count ? each : best)).day

/** Of this month and the five before; nothing when all are empty. */
export function monthlyCatches(selection: Selection, now: number) {
  const today = dayOf(now)
  const [year, month] = today.split('-').map(Number) as [number, number]
  const months = Array.from({ length: 6 }, (_, i) =>
    new Date(Date.UTC(year, month - 6 + i)).toISOString().slice(0, 7),
  )
  const days = (midnightOf(today) - midnightOf(`${months[0]}-01`)) / dayMs + 1
  const counted = selection.perSpecies(days).flatMap(species => species.days)
  if (counted.length === 0) return []
  return months.map(name => ({
    month: Number(name.slice(5)),
    num: counted.filter(({ day }) => day.startsWith(name)).reduce((sum, { count }) => sum + count, 0),
  }))
}
