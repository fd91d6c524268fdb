import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

/** Beside the folders of all versions, for the server and for every command alike. What stands before a command wins. */
const file = fileURLToPath(new URL('../../ostrelle.env', import.meta.url))
if (existsSync(file)) process.loadEnvFile(file)
