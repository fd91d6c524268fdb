// Ends a start while an update needs the server stopped; systemd tries again.
import { existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const mark = fileURLToPath(new URL('../../updating', import.meta.url))
if (existsSync(mark) && isRunning(Number(readFileSync(mark, 'utf8')))) {
  console.log('An update is under way. The server starts when it is over.')
  process.exit(1)
}

function isRunning(pid) {
  try {
    return process.kill(pid, 0)
  } catch {
    return false
  }
}
