/**
 * Builds the app, unless nothing has changed since the last time. The new build takes the place of the old one when it
 * is whole, so that a running server never shows half of it.
 */
import '../server/settingsFile.ts'
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { buildSettings } from '../src/shared/buildSettings.ts'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))

const folder = 'dist'
const unfinished = 'dist-unfinished'
const stamp = '.built-from'

/** All that a build reads: files, the packages by their list, and the settings that are built in. */
const sources = ['src', 'scripts', 'index.html', 'vite.config.ts', 'capacitor.config.ts', 'package-lock.json']
const settings = buildSettings.map(name => process.env[name] ?? null)
const digest = createHash('sha256').update(JSON.stringify(settings))
for (const path of sources.flatMap(filesIn)) digest.update(path).update(readFileSync(path))
const wanted = digest.digest('hex')

const builtFrom = existsSync(`${folder}/${stamp}`) && readFileSync(`${folder}/${stamp}`, 'utf8')
if (builtFrom !== wanted) {
  console.log('Building the app …')
  const { build } = await import('vite')
  const { formerBuild } = await import('../server/staticFiles.ts')
  await build({ logLevel: 'warn', build: { outDir: unfinished, emptyOutDir: true } })
  writeFileSync(`${unfinished}/${stamp}`, wanted)
  rmSync(formerBuild(folder), { recursive: true, force: true })
  if (existsSync(folder)) renameSync(folder, formerBuild(folder))
  renameSync(unfinished, folder)
}

function filesIn(path: string): string[] {
  if (statSync(path).isFile()) return [path]
  const entries = readdirSync(path, { recursive: true, encoding: 'utf8' })
  return entries
    .map(entry => join(path, entry))
    .filter(file => statSync(file).isFile())
    .sort()
}
