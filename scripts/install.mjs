// Installs what package-lock.json names, when it has changed since the last time. Runs before anything is installed.
// It says so when that cannot work, in words that old versions of Node.js can read, too.
import { execSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const [major, minor] = process.versions.node.split('.').map(Number)
if (!(major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19))) {
  end(`Ostrelle needs Node.js 20.19, or 22.12 and later. This is ${process.versions.node}.`)
}

const project = fileURLToPath(new URL('..', import.meta.url))
const stamp = `${project}node_modules/.installed`
const wanted = createHash('sha256')
  .update(readFileSync(`${project}package-lock.json`))
  .digest('hex')

if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== wanted) {
  console.log('Installing packages …')
  try {
    execSync('npm ci --no-audit --no-fund --loglevel=error', { cwd: project, stdio: 'inherit' })
  } catch {
    end('The packages could not be installed, for the reason above. Start again when that is mended.')
  }
  writeFileSync(stamp, wanted)
}

function end(reason) {
  console.error(reason)
  process.exit(1)
}
