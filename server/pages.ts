import serveStatic from '@fastify/static'
import type { FastifyInstance } from 'fastify'

/** Our own web pages and, when there is one, the built app: unknown page paths lead to its start page. */
export async function serveFiles(app: FastifyInstance, folders: string[]) {
  await app.register(serveStatic, {
    root: folders,
    cacheControl: false,
    setHeaders: (reply, path) => {
      // Built files bear a digest in their names, all others may change under the same address.
      const lasting = path.includes('/assets/')
      reply.header('cache-control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache')
    },
  })
}

export const isPagePath = (url: string) => !/\.\w+$/.test(url.split('?')[0] ?? '')
