// Holds up a start while an update needs the server stopped, and then ends it: systemd tries again, in the new version.
import { existsSync, readFileSync } from 'node:fs'
import { setTimeout } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'

const mark = fileURLToPath(new URL('../../updating', import.meta.url))
if (isUnderWay()) {
  console.log('An update is under way. The server starts when it is over.')
  while (isUnderWay()) await setTimeout(200)
  process.exit(1)
}

function isUnderWay() {
  try {
    return existsSync(mark) && process.kill(Number(readFileSync(mark, 'utf8')), 0)
  } catch {
    return false
  }
}
