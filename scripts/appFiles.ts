import { createHash } from 'node:crypto'
import type { Plugin, Rolldown } from 'vite'

/** The service worker, which has to lie beside the start page under a name that stays. */
export const appFilesWorker = { source: 'src/platform/appFilesWorker.ts', built: 'appFilesWorker.js' }

/** The chunks that the map waits for, by the names that the build's settings give them. */
const soonNeeded = ['main', 'home', 'engine']

/** Tells the service worker which files make this version of the app, and which of them a start needs. */
export function listAppFiles(): Plugin {
  return {
    name: 'list-app-files',
    apply: 'build',
    enforce: 'post',
    generateBundle(_, bundle) {
      const worker = bundle[appFilesWorker.built]
      if (worker?.type !== 'chunk') return
      const digest = createHash('sha256')
      const files: { path: string; size: number }[] = []
      for (const [path, file] of Object.entries(bundle)) {
        if (file === worker || path.startsWith('.')) continue
        const content = file.type === 'chunk' ? file.code : file.source
        digest.update(path).update(content)
        if (path !== 'index.html') files.push({ path: `/${path}`, size: content.length })
      }
      const appFiles = {
        version: digest.digest('hex').slice(0, 12),
        start: startFiles(bundle).map(path => `/${path}`),
        paths: files.toSorted((a, b) => a.size - b.size).map(({ path }) => path),
      }
      worker.code = `const appFiles = ${JSON.stringify(appFiles)}\n${worker.code}`
    },
  }
}

/** Without them a map can neither be tapped nor record a track. */
const neededNext = 'features'

/** The scripts up to the map and what lies on it with their styles and pictures, and the map's own worker. */
function startFiles(bundle: Rolldown.OutputBundle): string[] {
  const found = new Set(Object.keys(bundle).filter(path => path.includes('maplibre-gl-worker')))
  function add(path: string) {
    const file = bundle[path]
    if (!file || found.has(path)) return
    found.add(path)
    if (file.type !== 'chunk') return
    for (const each of file.imports) add(each)
    for (const each of file.viteMetadata?.importedCss ?? []) add(each)
    for (const each of file.viteMetadata?.importedAssets ?? []) add(each)
  }
  for (const [path, file] of Object.entries(bundle)) {
    if (file.type !== 'chunk') continue
    const atStart = [...soonNeeded, neededNext].includes(file.name)
    if (atStart || file.facadeModuleId?.endsWith('index.html')) add(path)
  }
  return [...found]
}

/**
 * Lets the browser read them while the app starts, when they lie on the phone: those of an Android app do, those of a
 * page only once its worker has kept them. One that got lost on the way could never be imported any more.
 */
export function readFilesAhead(): Plugin {
  return {
    name: 'read-files-ahead',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle = {} }) {
        const files = Object.values(bundle).filter(
          file => file.type === 'chunk' && soonNeeded.includes(file.name),
        )
        const paths = JSON.stringify(files.map(({ fileName }) => `/${fileName}`))
        const children = `if (window.androidBridge || navigator.serviceWorker?.controller) for (const href of ${paths})
      document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))`
        return [{ tag: 'script', children, injectTo: 'head' }]
      },
    },
  }
}
