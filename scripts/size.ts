/** Prints how much script the first screen loads, and fails when it is more than a phone should wait for. */
import { existsSync, readFileSync, statSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

const limit = 145
const dist = fileURLToPath(new URL('../dist', import.meta.url))
if (!existsSync(`${dist}/.vite/manifest.json`)) throw new Error('Build the app first: npm run build')

interface Chunk {
  name?: string
  file: string
  imports?: string[]
}
const manifest: Record<string, Chunk> = JSON.parse(readFileSync(`${dist}/.vite/manifest.json`, 'utf8'))

/** The scripts that stand before the main screen can be drawn: the entry, and the main screen itself. */
const roots = ['index.html', mainScreen()]
const needed = new Set<string>()
function need(key: string) {
  const chunk = manifest[key]
  if (!chunk) throw new Error(`The build has no ${key}`)
  if (needed.has(chunk.file)) return
  needed.add(chunk.file)
  for (const each of chunk.imports ?? []) need(each)
}
roots.forEach(need)

/** As the server sends it; the smallest files travel as they are. */
function sentBytes(file: string) {
  const compressed = `${dist}/${file}.gz`
  return statSync(existsSync(compressed) ? compressed : `${dist}/${file}`).size
}
const kilobytes = [...needed].reduce((sum, file) => sum + sentBytes(file), 0) / 1000
console.log(
  `First screen: ${kilobytes.toFixed(0)} kB of compressed script in ${needed.size} files (limit ${limit} kB).`,
)
if (kilobytes > limit) process.exit(1)

// Safari before 16.4 runs nothing of a script in which an expression looks behind.
for (const { file } of Object.values(manifest))
  if (file.endsWith('.js') && /\(\?<[=!]/.test(readFileSync(`${dist}/${file}`, 'utf8')))
    throw new Error(`${file} has a regular expression that looks behind, which older iPhones can't read.`)

/** The build's settings give it a file of its own. */
function mainScreen() {
  return Object.keys(manifest).find(key => manifest[key]!.name === 'main') ?? 'main screen'
}
