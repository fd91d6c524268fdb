/** Metres within a day that are fast for any water. */
export const fastRise = 0.5

/** Metres of rise within a week that make a flood of a river; a reservoir may be full for months. */
const floodRise = 1

interface Level {
  /** Metres, a reading a day, the latest last. */
  levels: readonly number[]
  /** Since the reading before the latest. */
  change?: number
  isRiver: boolean
}

/** Whether a water comes up fast, or a river still runs high: then nobody should stand at it. */
export function isFlood({ levels, change = 0, isRiver }: Level): boolean {
  const latest = levels.at(-1)
  if (change > fastRise) return true
  return isRiver && latest !== undefined && latest - Math.min(...levels.slice(-7)) > floodRise
}
