import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import serveStatic from '@fastify/static'
import type { FastifyInstance } from 'fastify'

const ownPages = fileURLToPath(new URL('./web', import.meta.url))
const geography = fileURLToPath(new URL('./world/geography/data', import.meta.url))

/** Where the build before lies: open tabs still ask for its scripts, whose names the new one doesn't have. */
export const formerBuild = (appFolder: string) => `${appFolder}-before`

/** Our own web pages and, when there is one, the built app: any page path leads to its start page. */
export async function serveFiles(app: FastifyInstance, appFolder?: string) {
  // A file is looked for in several folders and compressions, each with a listener. From ten on Node warns of a leak.
  app.addHook('onRequest', async (_, reply) => void reply.raw.setMaxListeners(30))
  await app.register(serveStatic, {
    root: appFolder ? [appFolder, formerBuild(appFolder)] : ownPages,
    // Its own route reads whole folders for each file, to tell "A.js" from "a.js" where the disk doesn't.
    serve: false,
    cacheControl: false,
    preCompressed: true,
    setHeaders: (reply, path) => {
      // Built files bear a digest in their names, all others may change under the same address.
      const lasting = path.includes('/assets/')
      reply.header('cache-control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache')
    },
  })
  // Its licence asks to offer it to whoever sees what follows from it.
  app.get('/district-outlines.json', (_, reply) => reply.sendFile('district-outlines.json', geography))
  const own = readdirSync(ownPages)
  app.get<{ Params: { '*': string } }>('/*', ({ params }, reply) => {
    const path = params['*']
    if (own.includes(path.split('/')[0]!)) reply.sendFile(`/${path}`, ownPages)
    else reply.sendFile(`/${path}`)
  })
  if (!appFolder) return
  app.setNotFoundHandler((request, reply) => {
    if (['GET', 'HEAD'].includes(request.method) && isPagePath(request.url)) reply.sendFile('index.html')
    else reply.status(404).send()
  })
}

const isPagePath = (url: string) => !/\.\w+$/.test(url.split('?')[0] ?? '')
