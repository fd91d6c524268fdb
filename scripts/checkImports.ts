/**
 * Checks the imports: a file imports from its own room (a folder of src/) and from those below, and never in a
 * circle. The `pages.ts` of any room may be imported, and lazy `import()` does not count: so features lead to
 * one another's pages. The server imports from `base` and `shared` alone, else it would load what only a phone has.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { basename, dirname, join, relative, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { rooms } from './rooms.ts'

/** Of the app's rooms, those that the server uses, too. */
const serverRooms = ['base', 'shared']

const root = fileURLToPath(new URL('..', import.meta.url))
const src = join(root, 'src')

const roomOf = (file: string) => relative(src, file).split('/')[0] ?? ''
const rankOf = (file: string) => rooms.indexOf(roomOf(file))
const shown = (file: string) => relative(root, file)

const filesOf = (folder: string) =>
  readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    .filter(file => /\.tsx?$/.test(file) && !/\.test(ing)?\.tsx?$/.test(file))
    .map(file => join(root, folder, file))
const files = new Set([...filesOf('src'), ...filesOf('server')])

function importsOf(file: string): string[] {
  const statements = readFileSync(file, 'utf8').matchAll(
    /^(?:import|export)\s(?:[^'"();]*?\sfrom\s)?\s*['"](\.[^'"]+)['"]/gm,
  )
  return [...statements].flatMap(([, path = '']) => {
    const target = resolve(dirname(file), path)
    return (
      [target, `${target}.ts`, `${target}.tsx`, join(target, 'index.ts')].find(each => files.has(each)) ?? []
    )
  })
}

const imports = new Map([...files].map(file => [file, importsOf(file)]))
const complaints: string[] = []

for (const [file, targets] of imports) {
  if (!file.startsWith(src)) {
    for (const target of targets.filter(
      each => each.startsWith(src) && !serverRooms.includes(roomOf(each)),
    )) {
      complaints.push(
        `${shown(file)} imports ${shown(target)}, which is the app's. Move what both sides use to src/shared/.`,
      )
    }
    continue
  }
  if (rankOf(file) < 0) complaints.push(`${shown(file)} lies in a room without a rank: add it to \`rooms\`.`)
  for (const target of targets) {
    if (rankOf(target) > rankOf(file) && basename(target) !== 'pages.ts') {
      complaints.push(
        `${shown(file)} imports ${shown(target)}, which lies in a higher room. Let whoever stands above hand in what is needed (a function, a value), or move the shared piece down.`,
      )
    }
  }
}

const byName = new Map<string, string>()
for (const file of files) {
  const name = file.replace(/\.tsx?$/, '').toLowerCase()
  const other = byName.get(name)
  if (other) {
    complaints.push(
      `${shown(other)} and ${shown(file)} are one name where letter case does not count. Name each after what is its own.`,
    )
  }
  byName.set(name, file)
}

const done = new Set<string>()
function walk(file: string, way: string[]) {
  const seen = way.indexOf(file)
  if (seen >= 0) {
    const circle = [...way.slice(seen), file].map(shown).join(' → ')
    complaints.push(
      `${circle} is a circle. Move what both need into a file of its own, or open the other's page through pages.ts.`,
    )
    return
  }
  if (done.has(file)) return
  for (const target of imports.get(file) ?? []) walk(target, [...way, file])
  done.add(file)
}
for (const file of files) walk(file, [])

for (const complaint of complaints) console.error(`✗ ${complaint}`)
if (complaints.length > 0) process.exit(1)
console.log(`${files.size} files import only downwards, and in no circle.`)
