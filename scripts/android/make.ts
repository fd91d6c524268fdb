/** Makes the project that Android Studio opens: `npm run android -- https://the.server`. It can be run again. */
import { execSync } from 'node:child_process'
import { cpSync, existsSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import capacitor from '../../capacitor.config.ts'
import { version } from '../../package.json'
import { mapApps } from '../../src/location/mapApps.ts'
import { outsideSchemes } from '../../src/web/addresses.ts'
import { drawIcons } from './icons.ts'

const root = fileURLToPath(new URL('../..', import.meta.url))
const project = `${root}android`
const main = `${project}/app/src/main`

const server = (process.argv[2] ?? process.env.VITE_WEB_HOST ?? '').replace(/\/+$/, '')
if (!/^https?:\/\/[^/]/.test(server)) {
  console.error('Which server shall the app ask? Name it: npm run android -- https://map.example.com')
  process.exit(1)
}
const addresses = {
  VITE_API_BASE_URL: process.env.VITE_API_BASE_URL ?? `${server}/api`,
  VITE_WEB_HOST: process.env.VITE_WEB_HOST ?? server,
  VITE_IMAGE_HOST: process.env.VITE_IMAGE_HOST ?? server,
}

const run = (command: string) =>
  execSync(command, { cwd: root, stdio: 'inherit', env: { ...process.env, ...addresses } })

/** Capacitor's tool wants a newer Node than the rest. */
const cap = Number.parseInt(process.versions.node, 10) < 22 ? 'npx -y -p node@22 -- cap' : 'npx cap'

run(`npx vite build --logLevel warn --outDir ${capacitor.webDir} --emptyOutDir`)
// A web view older than Chromium 110 gets the project's page for that. Its version doesn't tell: Huawei has numbers of its own.
rewrite(
  `${root}${capacitor.webDir}/index.html`,
  /<head>/,
  "<head><script>[].toSorted || location.replace('/outdated.html')</script>",
)
run(`${cap} ${existsSync(project) ? 'sync' : 'add'} android`)
removeSamplePictures()
cpSync(new URL('project', import.meta.url), project, { recursive: true })
rewrite(`${main}/AndroidManifest.xml`, /\{name\}/, capacitor.appName)
rewrite(`${main}/AndroidManifest.xml`, /\{queries\}/, appSchemes().map(queryFor).join(''))
rewrite(`${project}/app/build.gradle`, /versionCode .*/, `versionCode ${versionCode(version)}`)
rewrite(`${project}/app/build.gradle`, /versionName .*/, `versionName "${version}"`)
// Android 7 sends photos empty.
rewrite(`${project}/variables.gradle`, /minSdkVersion = .*/, 'minSdkVersion = 26')
await drawIcons(`${main}/res`)
console.log(`\nThe app for ${server} is ready: open the folder android/ in Android Studio and run it.`)

/** Of every app that this one opens. */
function appSchemes(): string[] {
  const somewhere = { lat: 0, lng: 0, system: 'gcj02', name: '' } as const
  const routes = mapApps.flatMap(app => app.addresses(somewhere))
  return [...new Set([...routes.map(route => route.split(':')[0]!), ...outsideSchemes, 'https'])]
}

function queryFor(scheme: string) {
  return `
        <intent>
            <action android:name="android.intent.action.VIEW" />
            <data android:scheme="${scheme}" />
        </intent>`
}

/** Fails where a newer Capacitor has it otherwise. */
function rewrite(file: string, part: RegExp, wanted: string) {
  const text = readFileSync(file, 'utf8')
  if (!part.test(text)) throw new Error(`${file} has no ${part}`)
  writeFileSync(
    file,
    text.replace(part, () => wanted),
  )
}

/** 1.2.3 is 10203: Android takes only higher numbers for newer ones. */
function versionCode(name: string) {
  return name.split('.').reduce((code, part) => code * 100 + Number.parseInt(part, 10), 0)
}

function removeSamplePictures() {
  for (const file of readdirSync(`${main}/res`, { recursive: true, encoding: 'utf8' })) {
    if (/splash|ic_launcher/.test(file)) rmSync(`${main}/res/${file}`)
  }
}
