import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

/** The service worker, which has to lie beside the start page under a name that stays. */
export const appFilesWorker = { source: 'src/platform/appFilesWorker.ts', built: 'appFilesWorker.js' }

/** Tells the service worker which files make this version of the app. */
export function listAppFiles(): Plugin {
  return {
    name: 'list-app-files',
    apply: 'build',
    enforce: 'post',
    generateBundle(_, bundle) {
      const worker = bundle[appFilesWorker.built]
      if (worker?.type !== 'chunk') return
      const digest = createHash('sha256')
      const paths: string[] = []
      for (const [path, file] of Object.entries(bundle)) {
        if (file === worker || path.startsWith('.')) continue
        paths.push(`/${path}`)
        digest.update(path).update(file.type === 'chunk' ? file.code : file.source)
      }
      const appFiles = { version: digest.digest('hex').slice(0, 12), paths }
      worker.code = `const appFiles = ${JSON.stringify(appFiles)}\n${worker.code}`
    },
  }
}

/** The chunks that the map waits for, by the names that the build's settings give them. */
const soonNeeded = ['main', 'home', 'engine']

/** Lets the browser read them while the app starts, when it isn't for the first time: they lie on the phone then. */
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
        const children = `if (localStorage.length > 0) for (const href of ${paths})
      document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }))`
        return [{ tag: 'script', children, injectTo: 'head' }]
      },
    },
  }
}
