/*
 * Checks a generated Android project by looking for telling files and pieces of text in it,
 * without changing anything. missingParts reads the project as plain text, pairs each demand with
 * whether it is met, and hands back the labels of the unmet ones. Some demands are fixed; others
 * are worked out from the app's dependencies, the album's Java code and the calls that the app
 * makes to it, so a new plugin or album call is checked without an entry here.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { dependencies } from '../../package.json'

const modules = fileURLToPath(new URL('../../node_modules', import.meta.url))
const albumCalls = fileURLToPath(new URL('../../src/media/photos/phoneLibrary.ts', import.meta.url))

/**
 * The check wants this page among the assets and its name in index.html, as either alone would
 * lead nowhere.
 */
export const outdatedPage = 'outdated.html'

interface Wanted {
  name: string
  version: string
  /**
   * Looked for letter by letter in the built scripts, so it must be written just as the build got
   * it.
   */
  server: string
}

/** What the app asks the phone for, whether its own manifest or a plugin's brings it. */
const permissions = [
  'INTERNET',
  'CAMERA',
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  'ACCESS_BACKGROUND_LOCATION',
  'FOREGROUND_SERVICE',
  'FOREGROUND_SERVICE_LOCATION',
  'POST_NOTIFICATIONS',
  'VIBRATE',
]

/** Reads the finished project again and names what is not in it. */
export function missingParts(project: string, { name, version, server }: Wanted): string[] {
  const main = `${project}/app/src/main`
  // A missing file reads as empty text: what should be in it is then named as missing, and the
  // check goes on instead of throwing.
  const read = (file: string) => (existsSync(file) ? readFileSync(file, 'utf8') : '')
  const manifest = read(`${main}/AndroidManifest.xml`)
  const plugins = androidPlugins()
  const album = read(`${main}/java/cn/ostrelle/app/PhotoAlbum.java`)
  const manifests = [manifest, ...plugins.map(({ folder }) => read(`${folder}/src/main/AndroidManifest.xml`))]
  const brought = manifests.join('\n')
  // A plugin's name is sought here with a slash after it, so that one called maps is not found in
  // maps-extra.
  const included = read(`${project}/capacitor.settings.gradle`)
  const activity = read(`${main}/java/cn/ostrelle/app/MainActivity.java`)
  const started = read(`${main}/assets/capacitor.plugins.json`)
  const settings = read(`${main}/assets/capacitor.config.json`)
  const scripts = `${main}/assets/public/assets`
  // Listing a folder that isn't there throws, so this waits in a function until existsSync has
  // found it. One script with the address is enough.
  const asksServer = () =>
    readdirSync(scripts).some(file => file.endsWith('.js') && read(`${scripts}/${file}`).includes(server))

  const parts: [part: string, there: boolean][] = [
    ['the name', manifest.includes(`android:label="${name}"`)],
    ['the upright screen', manifest.includes('android:screenOrientation="portrait"')],
    ['pictures and maps without https', manifest.includes('usesCleartextTraffic="true"')],
    ['ids that scripts would round', activity.includes('HttpWithLongIds')],
    ['the map apps', ['androidamap', 'baidumap', 'qqmap'].every(app => manifest.includes(`scheme="${app}"`))],
    ['Chinese', activity.includes('setLocale')],
    ['the text size of its own', activity.includes('setTextZoom(100)') && activity.includes('fontScale = 1')],
    ['the recording in the background', brought.includes('android:foregroundServiceType="location"')],
    ['its notification', read(`${main}/res/values/recording.xml`).includes('drawable/ic_notification')],
    ['the version', read(`${project}/app/build.gradle`).includes(`versionName "${version}"`)],
    [
      'the oldest Android that sends photos',
      read(`${project}/variables.gradle`).includes('minSdkVersion = 26'),
    ],
    ['the way past servers that allow no web pages', settings.includes('"CapacitorHttp"')],
    [
      'the page for old web views',
      existsSync(`${main}/assets/public/${outdatedPage}`) &&
        read(`${main}/assets/public/index.html`).includes(outdatedPage),
    ],
    ['the address of the server', existsSync(scripts) && asksServer()],
    ...['mdpi', 'hdpi', 'xhdpi', 'xxhdpi', 'xxxhdpi'].flatMap(density =>
      ['background', 'foreground'].map((layer): [string, boolean] => {
        const icon = `mipmap-${density}/ic_launcher_${layer}.png`
        return [`the icon ${icon}`, existsSync(`${main}/res/${icon}`)]
      }),
    ),
    ...[...permissions, ...namesIn(album, /Manifest\.permission\.(\w+)/g)].map(
      (permission): [string, boolean] => [
        `the permission ${permission}`,
        brought.includes(`"android.permission.${permission}"`),
      ],
    ),
    ...[...namesIn(read(albumCalls), /PhotoAlbum\.(\w+)\(/g)].map((call): [string, boolean] => [
      `${call} of the album`,
      new RegExp(`@PluginMethod[^{]* void ${call}\\(`).test(album),
    ]),
    ...plugins.map((plugin): [string, boolean] => [
      `the plugin ${plugin.name}`,
      included.includes(`node_modules/${plugin.name}/`) && started.includes(`"${plugin.name}"`),
    ]),
  ]
  // Keeps the order of the list above; an empty result means that nothing is missing.
  return parts.filter(([, there]) => !there).map(([part]) => part)
}

/** Those packages that have a part for Android. */
function androidPlugins(): { name: string; folder: string }[] {
  return Object.keys(dependencies).flatMap(name => {
    const { capacitor } = JSON.parse(readFileSync(`${modules}/${name}/package.json`, 'utf8'))
    // Packages without an Android part give an empty list, which flatMap drops.
    if (!capacitor?.android) return []
    return { name, folder: `${modules}/${name}/${capacitor.android.src}` }
  })
}

/**
 * Gives the first group of each match, once per name. The pattern needs the g flag, or matchAll
 * throws.
 */
const namesIn = (text: string, pattern: RegExp) =>
  new Set([...text.matchAll(pattern)].map(([, name]) => name!))
