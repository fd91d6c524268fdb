import { fileURLToPath } from 'node:url'
import serveStatic from '@fastify/static'
import type { FastifyInstance } from 'fastify'

const ownPages = fileURLToPath(new URL('./web', import.meta.url))

/** Where the build before lies: open tabs still ask for its scripts, whose names the new one doesn't have. */
export const formerBuild = (appFolder: string) => `${appFolder}-before`

/** Our own web pages and, when there is one, the built app: any page path leads to its start page. */
export async function serveFiles(app: FastifyInstance, appFolder?: string) {
  await app.register(serveStatic, {
    root: appFolder ? [ownPages, appFolder, formerBuild(appFolder)] : ownPages,
    cacheControl: false,
    preCompressed: true,
    setHeaders: (reply, path) => {
      // Built files bear a digest in their names, all others may change under the same address.
      const lasting = path.includes('/assets/')
      reply.header('cache-control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache')
    },
  })
  if (!appFolder) return
  app.setNotFoundHandler((request, reply) =>
    ['GET', 'HEAD'].includes(request.method) && isPagePath(request.url)
      ? reply.sendFile('index.html')
      : reply.status(404).send(),
  )
}

const isPagePath = (url: string) => !/\.\w+$/.test(url.split('?')[0] ?? '')
