import { statfsSync } from 'node:fs'

/** On the disk. Endless where everything stays in memory, or the system doesn't tell. */
export function freeBytesOf(folder?: string): number {
  try {
    const { bavail, bsize } = statfsSync(folder!)
    return bavail * bsize
  } catch {
    return Number.POSITIVE_INFINITY
  }
}
