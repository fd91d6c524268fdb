// Holds up a start while an update needs the server stopped, and then ends it: systemd tries again, in the new version.
import { readFileSync } from 'node:fs'
import { setTimeout } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'

const mark = fileURLToPath(new URL('../../updating', import.meta.url))
if (isUnderWay()) {
  console.log('An update is under way. The server starts when it is over.')
  while (isUnderWay()) await setTimeout(200)
  process.exit(1)
}

/** After a sudden end of the machine the mark may be empty, or name what is something else by now. */
function isUnderWay() {
  try {
    const pid = Number(readFileSync(mark, 'utf8'))
    return readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes('server/commands/update.ts')
  } catch {
    return false
  }
}
