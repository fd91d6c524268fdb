/** What pauses for less than so many hours isn't over. */
export const leastPause = 3

/** The hour from which what is there at the start is over; -1 when the hours don't tell. */
export const endOf = <Hour>(hours: readonly Hour[], start: number, isThere: (hour: Hour) => boolean) =>
  hours.findIndex((_, i) => {
    const next = hours.slice(i, i + leastPause)
    return i > start && next.length === leastPause && !next.some(isThere)
  })
