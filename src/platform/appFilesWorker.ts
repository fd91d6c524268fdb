/**
 * The service worker that keeps one whole version of the app for starts without a network, or with one that is too
 * slow. It answers for nothing but the start page and the built files; maps and the server's answers pass it by.
 * Built files bear a digest in their names, so no page can ever get scripts of two versions.
 */
interface WorkerEvent extends Event {
  request: Request
  waitUntil(work: Promise<unknown>): void
  respondWith(answer: Promise<Response>): void
}
declare const skipWaiting: () => Promise<void>
declare const clients: { claim(): Promise<void> }

/** Put in by the build. */
declare const appFiles: { version: string; paths: string[] }

export {}

const startPage = '/index.html'
const namesBegin = 'app-files-'
const version = namesBegin + appFiles.version

/** How long the network has for a newer start page with its scripts. */
const patience = 1000

const kept = (path: string) => caches.match(path, { ignoreVary: true })

async function whole(request: Request | string): Promise<Response> {
  const response = await fetch(request)
  if (response.status >= 400) throw new Error(`${response.status} for ${response.url}`)
  return response
}

/** The network of a harbour or a hotel sends its login page in place of anything. */
async function builtFile(path: string): Promise<Response> {
  const response = await whole(path)
  if (response.headers.get('content-type')?.includes('html')) throw new Error(`no file at ${path}`)
  return response
}

async function keepVersion() {
  const cache = await caches.open(version)
  const keep = async (path: string) =>
    cache.put(path, path === startPage ? await whole(path) : ((await kept(path)) ?? (await builtFile(path))))
  await Promise.all(appFiles.paths.map(keep))
  await skipWaiting()
}

/** The version before stays for the windows that still run it. */
async function takeOver() {
  const others = (await caches.keys()).filter(each => each.startsWith(namesBegin) && each !== version)
  await Promise.all(others.slice(0, -1).map(each => caches.delete(each)))
  await clients.claim()
}

/** A newer start page is of use only with its scripts. */
async function newest(request: Request): Promise<Response> {
  const page = await whole(request)
  const files = (await page.clone().text()).match(/\/assets\/[^"]+/g)
  if (!files) throw new Error('not the start page')
  await Promise.all(files.map(async path => (await kept(path)) ?? (await builtFile(path)).blob()))
  return page
}

async function start(request: Request): Promise<Response> {
  const last = await (await caches.open(version)).match(startPage, { ignoreVary: true })
  if (!last) return fetch(request)
  const late = new Promise<Response>(resolve => setTimeout(resolve, patience, last))
  return Promise.race([newest(request).catch(() => last), late])
}

const on = (type: string, listen: (event: WorkerEvent) => void) =>
  addEventListener(type, event => listen(event as WorkerEvent))

on('install', event => event.waitUntil(keepVersion()))
on('activate', event => event.waitUntil(takeOver()))
on('fetch', event => {
  const { method, url, destination } = event.request
  const { origin, pathname } = new URL(url)
  if (method !== 'GET' || origin !== location.origin) return
  if (pathname.startsWith('/assets/'))
    event.respondWith(kept(pathname).then(file => file ?? fetch(event.request)))
  else if (destination === 'document' && !/^\/api\/|\.\w+$/.test(pathname))
    event.respondWith(start(event.request))
})
