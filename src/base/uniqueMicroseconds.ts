let latest = 0

/**
 * The time since 1970, as fine as the clock tells it. Never the same twice, however quickly one change follows
 * the other.
 */
export function uniqueMicroseconds(): number {
  latest = Math.max(latest + 1, Math.floor((performance.timeOrigin + performance.now()) * 1000))
  return latest
}
