import { existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { endWithReason, SetupError } from './SetupError'
import { parseSettings, unknownAmong } from './settings'

const fileAt = (folder: string) => fileURLToPath(new URL(`${folder}/ostrelle.env`, import.meta.url))

/** Beside the project's folder, for the server and for every command alike. What stands before a command wins. */
const settings = readFile(fileAt('../..'))

export const unknownSettings = unknownAmong(settings)
for (const [name, value] of Object.entries(settings)) {
  // The build would write a key that was meant for something else into the app's scripts.
  if (!name.startsWith('VITE_') || !unknownSettings.includes(name)) process.env[name] ??= value
}

function readFile(file: string): Record<string, string> {
  try {
    const misplaced = fileAt('..')
    if (existsSync(misplaced))
      throw new SetupError(
        `${misplaced} lies inside the project, where nothing reads it. Its place is ${file}`,
      )
    return existsSync(file) ? parseSettings(readFileSync(file, 'utf8')) : {}
  } catch (error) {
    return endWithReason(error)
  }
}
