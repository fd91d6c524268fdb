/**
 * Builds the app, unless nothing has changed since the last time. The new build takes the place of the old one when it
 * is whole, so that a running server never shows half of it.
 */
import '../server/settingsFile.ts'
import { existsSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { buildSettings } from '../src/shared/buildSettings.ts'
import { digestOfFiles } from './digestOfFiles.ts'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))

const folder = 'dist'
const unfinished = 'dist-unfinished'
const stamp = '.built-from'

/** All that a build reads: files, the packages by their list, and the settings that are built in. */
const sources = ['src', 'scripts', 'index.html', 'vite.config.ts', 'capacitor.config.ts', 'package-lock.json']
const settings = buildSettings.map(name => process.env[name] ?? null)
const wanted = `${digestOfFiles(sources)} ${JSON.stringify(settings)}`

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
