import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { buildApp } from './app'
import { isBusy } from './database'
import { endWithReason, SetupError } from './SetupError'
import { readSettings } from './settings'

/** Days and hours of tides and weather are China's wherever the server stands. */
process.env.TZ = 'Asia/Shanghai'

const development = process.argv.includes('--dev')
const appFolder = fileURLToPath(new URL('../dist', import.meta.url))

async function start() {
  const { port, host, ...options } = readSettings(process.env)
  const { app } = await buildApp({
    ...options,
    appFolder: development ? undefined : appFolder,
  }).catch(error => {
    if (!isBusy(error)) throw error
    throw new SetupError(
      `Another server is just filling the data folder ${options.dataFolder}. Start this one again when that one runs.`,
    )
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

  // Ctrl+C sends it twice: the terminal does, and so does npm.
  let end: Promise<void> | undefined
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.on(signal, () => (end ??= app.close().then(() => process.exit(0))))
  }
  await app.listen({ port, host }).catch(error => {
    throw new SetupError(
      listenProblems[error.code]?.(port, host) ?? `The server cannot listen: ${error.message}.`,
    )
  })
  console.log(`Ostrelle: http://localhost:${port}`)
}

const listenProblems: Record<string, (port: number, host: string) => string> = {
  EADDRINUSE: port => `Port ${port} is taken by another program. Choose one with the setting PORT.`,
  EACCES: port => `Port ${port} is not open to this user. Choose one above 1023 with the setting PORT.`,
  EADDRNOTAVAIL: (_, host) =>
    `This machine has no address ${host}. Choose another one with the setting HOST.`,
  ENOTFOUND: (_, host) => `No machine is called ${host}. Choose another address with the setting HOST.`,
}

await start().catch(endWithReason)
