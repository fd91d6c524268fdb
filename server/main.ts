/*
 * Starts the server in an order that protects the data: settings first, then a hold on the port,
 * then the app with its database, and last the real listening. Failures with a known remedy become
 * a SetupError that says what to set, and whatever is thrown ends in endWithReason. With --dev,
 * Vite answers the requests for which the app has no route; otherwise the built app folder is
 * used. A signal closes the app before the process ends.
 */
import './settingsFile'
import { once } from 'node:events'
import { existsSync } from 'node:fs'
import { createServer as createListener } from 'node:net'
import { networkInterfaces } from 'node:os'
import { resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { inChina } from '../src/base/chinaTime'
import { buildApp } from './app'
import { databaseFile, isBusy, whyNotWritten } from './database'
import { endWithReason, SetupError } from './SetupError'
import { readSettings } from './settings'
import { unknownSettings } from './settingsFile'

/** Days and hours of tides and weather are China's wherever the server stands. */
process.env.TZ = 'Asia/Shanghai'

/** Every line of the log begins with its time, as clocks in China show it. */
for (const kind of ['log', 'warn', 'error'] as const) {
  // Kept from before the replacement, as the new function would otherwise call itself without end.
  const print = console[kind]
  console[kind] = (...told) =>
    print(inChina(Date.now()).toISOString().slice(0, 19).replace('T', ' '), ...told)
}

const development = process.argv.includes('--dev')
const appFolder = fileURLToPath(new URL('../dist', import.meta.url))

async function start() {
  const { port, host, ...options } = readSettings(process.env)
  // Serves both the hold on the port and the real listening, and always throws. A code without an
  // entry in listenProblems is told in the system's own words.
  const failToListen = (error: NodeJS.ErrnoException) => {
    throw new SetupError(
      listenProblems[error.code ?? '']?.(port, host) ?? `The server cannot listen: ${error.message}.`,
    )
  }
  const freePort = await holdPort(port, host).catch(failToListen)
  // Has to be asked before buildApp, after which the file may exist in any case.
  const isNew = !existsSync(databaseFile(options.dataFolder))
  const { app } = await buildApp({
    ...options,
    appFolder: development ? undefined : appFolder,
  }).catch(error => {
    // Only a busy database and a folder that can't be written are put into words here. Other
    // errors pass on unchanged.
    const { dataFolder } = options
    if (isBusy(error))
      throw new SetupError(
        `Another program has the data in ${dataFolder} open, and this version has to change them first. End it, be it a server or a shell, or choose other data with DATA.`,
      )
    if (whyNotWritten(error))
      throw new SetupError(
        `The data folder ${dataFolder} takes nothing more: ${error.message}. Make room there, or choose another one with the setting DATA.`,
      )
    throw error
  })

  if (development) {
    const { createServer } = await import('vite')
    // In middleware mode Vite opens no port of its own, and its hot reload shares the app's
    // server.
    const vite = await createServer({ server: { middlewareMode: true, hmr: { server: app.server } } })
    app.addHook('onClose', () => vite.close())
    app.setNotFoundHandler((request, reply) => {
      // Tells Fastify that the reply is no longer its to send, as Vite writes to the raw response.
      // The last function runs when Vite has no answer either, and ends with 404.
      reply.hijack()
      vite.middlewares(request.raw, reply.raw, () => reply.raw.writeHead(404).end())
    })
  } else if (!existsSync(appFolder)) {
    console.warn('The app is not built yet: run "npm run build", or start with --dev.')
  }

  // Ctrl+C sends it twice: the terminal does, and so does npm.
  let end: Promise<void> | undefined
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    // The first signal stores the promise of the closing and later ones find it there, so
    // app.close runs once. The process exits when that is done.
    process.on(signal, () => (end ??= app.close().then(() => process.exit(0))))
  }
  // The app can't listen while the holder does, so the port is let go just before.
  await freePort()
  // With the usual 511 whoever comes during a burst of others may wait for half a minute.
  await app.listen({ port, host, backlog: 4096 }).catch(failToListen)
  for (const name of unknownSettings)
    console.warn(`ostrelle.env sets ${name}, which is none of the settings in docs/server.md.`)
  console.log(`Data: ${resolve(options.dataFolder)}${isNew ? ', which is new' : ''}`)
  if (options.standIns) console.warn('STAND_INS is on: anybody can sign in as anybody.')
  if (!options.sampleWorld && !process.env.VITE_CONTACT_MAIL)
    console.warn(
      'VITE_CONTACT_MAIL is missing: members who lose their account write to an address that nobody reads.',
    )
  const addresses = hostsOf(host).map(each => `http://${each}:${port}`)
  console.log(`Ostrelle: ${addresses.join(' ')}`)
}

/** A server that can't have its port shall not touch the data: they may be those of one that runs. */
async function holdPort(port: number, host: string): Promise<() => Promise<unknown>> {
  // Connections that come during the hold are dropped at once. An open one would keep the holder
  // from closing, and the start would wait for it.
  const holder = createListener(socket => socket.destroy()).listen({ port, host })
  // If the port can't be had, "error" comes instead and makes this promise reject, which is how
  // the code reaches failToListen.
  await once(holder, 'listening')
  return () => once(holder.close(), 'close')
}

/** By which names this machine can be reached, where it listens to all networks. */
function hostsOf(host: string): string[] {
  if (host !== '0.0.0.0' && host !== '::') return [host]
  const addresses = Object.values(networkInterfaces()).flatMap(network => network ?? [])
  const others = addresses.filter(({ family, internal }) => family === 'IPv4' && !internal)
  return ['localhost', ...others.map(({ address }) => address)]
}

/**
 * By the error's code. The table stands above the call of start, as a constant can't be read
 * before its line has run.
 */
const listenProblems: Record<string, (port: number, host: string) => string> = {
  EADDRINUSE: port =>
    `Port ${port} is taken by another program. Choose one with the setting PORT and, if that is a server, other data with DATA.`,
  EACCES: port => `Port ${port} is not open to this user. Choose one above 1023 with the setting PORT.`,
  EADDRNOTAVAIL: (_, host) =>
    `This machine has no address ${host}. Choose another one with the setting HOST.`,
  ENOTFOUND: (_, host) => `No machine is called ${host}. Choose another address with the setting HOST.`,
}

await start().catch(endWithReason)
