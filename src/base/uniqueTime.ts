let latestMicrosecond = 0
let latestMillisecond = 0

/**
 * The time since 1970, as fine as the clock tells it. Never the same twice, however quickly one change follows
 * the other.
 */
export function uniqueMicroseconds(): number {
  latestMicrosecond = Math.max(
    latestMicrosecond + 1,
    Math.floor((performance.timeOrigin + performance.now()) * 1000),
  )
  return latestMicrosecond
}

/** The same by `Date.now()`: names new records, and puts them in the order in which they were made. */
export function uniqueMilliseconds(): number {
  latestMillisecond = Math.max(latestMillisecond + 1, Date.now())
  return latestMillisecond
}
