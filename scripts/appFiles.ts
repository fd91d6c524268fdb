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
