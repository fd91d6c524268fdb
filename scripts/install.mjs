// Installs what package-lock.json names, when it has changed since the last time. Runs before anything is installed.
import { execSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const project = fileURLToPath(new URL('..', import.meta.url))
const stamp = `${project}node_modules/.installed`
const wanted = createHash('sha256')
  .update(readFileSync(`${project}package-lock.json`))
  .digest('hex')

if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== wanted) {
  console.log('Installing packages …')
  execSync('npm ci --no-audit --no-fund --loglevel=error', { cwd: project, stdio: 'inherit' })
  writeFileSync(stamp, wanted)
}
