import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { buildApp } from './app'

/** Days and hours of tides and weather are China's wherever the server stands. */
process.env.TZ = 'Asia/Shanghai'

const port = Number(process.env.PORT ?? 8080)
const dataFolder = process.env.DATA ?? 'data'
const development = process.argv.includes('--dev')
const appFolder = fileURLToPath(new URL('../dist', import.meta.url))

const { app } = await buildApp({
  dataFolder,
  appFolder: development ? undefined : appFolder,
  standIns: process.env.STAND_INS !== 'off',
  sampleWorld: process.env.SAMPLE_WORLD !== 'off',
})

if (development) {
  const { createServer } = await import('vite')
  const vite = await createServer({ server: { middlewareMode: true, hmr: { server: app.server } } })
  app.addHook('onClose', () => vite.close())
  app.setNotFoundHandler((request, reply) => {
    reply.hijack()
    vite.middlewares(request.raw, reply.raw, () => reply.raw.writeHead(404).end())
  })
} else if (!existsSync(appFolder)) {
  console.warn('The app is not built yet: run "npm run build", or start with --dev.')
}

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void app.close().then(() => process.exit(0)))
}
// The stand-ins sign anybody in, so other machines reach them only where somebody wants that.
await app.listen({ port, host: process.env.HOST ?? 'localhost' }).catch(error => {
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`Port ${port} is taken by another program. Choose one with the setting PORT.`)
  process.exit(1)
})
console.log(`Ostrelle: http://localhost:${port}`)
