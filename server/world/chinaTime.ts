export const hourMs = 3_600_000
export const dayMs = 24 * hourMs

/** China's clock and calendar as an ISO text, wherever the server stands. */
const inChina = (time: Date | number) => new Date(Number(time) + 8 * hourMs).toISOString()

/** "2026-05-01" */
export const dayOf = (time: Date | number) => inChina(time).slice(0, 10)
/** "07:05" */
export const clockOf = (time: Date | number) => inChina(time).slice(11, 16)
/** Hour of the day with its fraction. */
export const hourOf = (time: Date | number) => (Number(time) / hourMs + 8) % 24

/** The beginning of a day such as "2026-05-01", in milliseconds. */
export const midnightOf = (day: string) => Date.parse(`${day}T00:00:00+08:00`)
/** The same as forecasts write it. */
export const midnightText = (day: string) => `${day}T00:00+08:00`

export const isDay = (text: string) =>
  /^\d{4}-\d\d-\d\d$/.test(text) && !Number.isNaN(midnightOf(text)) && dayOf(midnightOf(text)) === text
