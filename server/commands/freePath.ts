import { existsSync } from 'node:fs'

/** The path itself or, where something lies there already, the same with the next number behind it. */
export function freePath(path: string): string {
  let free = path
  for (let number = 2; existsSync(free); number++) free = `${path}-${number}`
  return free
}
