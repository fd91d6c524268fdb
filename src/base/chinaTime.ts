/**
 * Tides, spots, forecasts and the fishing index go by China's clock and calendar, wherever phone and server
 * stand. `days.ts` has what pages need to step through days and to name them.
 */
export const minuteMs = 60_000
export const hourMs = 60 * minuteMs
export const dayMs = 24 * hourMs

/** Its UTC fields read as China's clock and calendar. */
export const inChina = (time: Date | number) => new Date(Number(time) + 8 * hourMs)

/** "2026-05-01" */
export const dayOf = (time: Date | number) => inChina(time).toISOString().slice(0, 10)
/** "07:05" */
export const clockOf = (time: Date | number) => inChina(time).toISOString().slice(11, 16)
/** Hour of the day with its fraction. */
export const hourOf = (time: Date | number) => (Number(time) / hourMs + 8) % 24

/** The full hour whose weather holds at a moment: the nearest, and the earlier of two that are as near. */
export const nearestHour = (time: Date | number) => new Date(Math.ceil(Number(time) / hourMs - 0.5) * hourMs)

/** Its number: at a full hour recommended hours may be over, and half an hour later other weather holds. */
export const halfHourOf = (time: Date) => Math.floor(time.getTime() / (hourMs / 2))

/** The beginning of a day such as "2026-05-01", in milliseconds. */
export const midnightOf = (day: string) => Date.parse(`${day}T00:00:00+08:00`)
/** The same as forecasts write it. */
export const midnightText = (day: string) => `${day}T00:00+08:00`

export const isDay = (text: string) =>
  /^\d{4}-\d\d-\d\d$/.test(text) && !Number.isNaN(midnightOf(text)) && dayOf(midnightOf(text)) === text
