import type { Plugin } from 'vite'

/** Through it the bundler leads each `import()`, with the files that the script needs. */
const bundlersWay = '\0vite/preload-helper.js'

/** Puts the app's own way to import in its place. */
const ownWay = `import { importWhole } from '/src/net/importWhole.ts'
export const __vitePreload = importWhole
export const __vitePreloadThunk = async (importScript, files) => (await importWhole(importScript, files))()`

export function importWhole(): Plugin {
  return {
    name: 'import-whole',
    apply: 'build',
    enforce: 'pre',
    // By itself the bundler names no files where a script needs no other.
    config: () => ({
      build: {
        modulePreload: { resolveDependencies: (script, files) => (files.length > 0 ? files : [script]) },
      },
    }),
    load: id => (id === bundlersWay ? ownWay : undefined),
  }
}
