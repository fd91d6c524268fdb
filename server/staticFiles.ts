import { readdirSync } from 'node:fs'
import { finished } from 'node:stream'
import { fileURLToPath } from 'node:url'
import serveStatic from '@fastify/static'
import type { FastifyInstance } from 'fastify'
import { lineOf } from './door/asking'
import { Slots } from './door/Slots'

/**
 * Files that one line gets at the same time. With hundreds on their way each round of the event loop takes so long that
 * newcomers, of whom it lets in one a round, would wait for seconds.
 */
const mostAtOnce = 40

const ownPages = fileURLToPath(new URL('./web', import.meta.url))
const geography = fileURLToPath(new URL('./world/geography/data', import.meta.url))

/** Where the build before lies: open tabs still ask for its scripts, whose names the new one doesn't have. */
export const formerBuild = (appFolder: string) => `${appFolder}-before`

/** Our own web pages and, when there is one, the built app: any page path leads to its start page. */
export async function serveFiles(app: FastifyInstance, appFolder?: string) {
  const slots = new Slots(mostAtOnce)
  app.addHook('onRequest', async ({ routeOptions, ip }, reply) => {
    if (!/^\/(\*|cloud-map\/maplibre|district-outlines)/.test(routeOptions.url ?? '')) return
    // Some for each folder in which the file is looked for; from the usual limit on, Node warns of a leak in the log.
    reply.raw.setMaxListeners(30)
    const caller = lineOf(ip)
    await slots.enter(caller)
    finished(reply.raw, () => slots.leave(caller))
  })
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
