import { existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { endWithReason, SetupError } from './SetupError'
import { parseSettings } from './settings'

const fileAt = (folder: string) => fileURLToPath(new URL(`${folder}/ostrelle.env`, import.meta.url))

/** Beside the folders of all versions, for the server and for every command alike. What stands before a command wins. */
export const settingsInFile = readFile(fileAt('../..'))
for (const [name, value] of Object.entries(settingsInFile)) process.env[name] ??= value

function readFile(file: string): Record<string, string> {
  try {
    const misplaced = fileAt('..')
    if (existsSync(misplaced))
      throw new SetupError(
        `${misplaced} lies inside this version, where nothing reads it. Its place is ${file}`,
      )
    return existsSync(file) ? parseSettings(readFileSync(file, 'utf8')) : {}
  } catch (error) {
    return endWithReason(error)
  }
}
