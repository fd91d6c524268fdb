/**
 * The service worker that keeps one whole version of the app for starts without a network, or with one that is too
 * slow. It answers for nothing but the start page and the built files; maps and the server's answers pass it by.
 * Built files bear a digest in their names, so no page can ever get scripts of two versions.
 */
interface WorkerEvent extends Event {
  request: Request
  ports: MessagePort[]
  waitUntil(work: Promise<unknown>): void
  respondWith(answer: Promise<Response>): void
}
declare const skipWaiting: () => Promise<void>
declare const clients: { claim(): Promise<void> }
declare const registration: { active: object | null }

/** Put in by the build: the files that the start page needs up to the map, and all of them, the smallest first. */
declare const appFiles: { version: string; start: string[]; paths: string[] }

export {}

const startPage = '/index.html'
const namesBegin = 'app-files-'
const version = namesBegin + appFiles.version

/** Milliseconds that a start waits for a newer start page with its scripts before it takes the kept one. */
const patience = 500

/** The server's own pages, such as a shared report, are files or lie in folders, so they end in a slash. */
const isAppPage = (path: string) => path === '/' || !/^\/api\/|\/$|\.\w+$/.test(path)

const kept = (path: string) => caches.match(path, { ignoreVary: true })

async function whole(request: Request | string): Promise<Response> {
  const response = await fetch(request)
  if (response.status >= 400) throw new Error(`${response.status} for ${response.url}`)
  return response
}

/** The network of a harbour or a hotel answers every request with its login page until somebody signs in. */
async function builtFile(request: Request | string): Promise<Response> {
  const response = await whole(request)
  if (response.headers.get('content-type')?.includes('html')) throw new Error(`no file at ${response.url}`)
  return response
}

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))

/** On a weak network, one of so many requests fails now and then. */
async function fetchPatiently(path: string, tries = 3): Promise<Response> {
  try {
    return await builtFile(new Request(path, { priority: 'low' }))
  } catch (error) {
    if (tries === 1) throw error
    await pause(1000)
    return fetchPatiently(path, tries - 1)
  }
}

/** Few at a time: what the user asks for meanwhile goes first. */
const atOnce = 4

/** Fetches only what is missing, so that an interrupted run goes on. */
async function keep(paths: string[]) {
  const cache = await caches.open(version)
  const there = (await cache.keys()).map(({ url }) => new URL(url).pathname)
  const missing = paths.filter(path => !there.includes(path))
  async function keepInTurn() {
    for (let path = missing.shift(); path; path = missing.shift()) {
      await cache.put(path, (await kept(path)) ?? (await fetchPatiently(path)))
    }
  }
  await Promise.all(Array.from({ length: atOnce }, keepInTurn))
}

/** Milliseconds. The browser finds a new version during a start with the old one, whose map comes first. */
const firstLook = 10_000

/** The first version needs only the files of a start; the others follow. A newer one takes over with all its files. */
async function install() {
  if (registration.active) await pause(firstLook)
  await keep(registration.active ? appFiles.paths : appFiles.start)
  const cache = await caches.open(version)
  await cache.put(startPage, await whole(startPage))
  await skipWaiting()
}

/** The files of the version before stay, as open windows may still run it. */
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

on('install', event => event.waitUntil(install()))
on('activate', event => event.waitUntil(takeOver()))
on('message', event => {
  const answer = () => event.ports[0]?.postMessage('done')
  event.waitUntil(keep(appFiles.paths).then(answer, answer))
})
on('fetch', event => {
  const { method, url, destination } = event.request
  const { origin, pathname } = new URL(url)
  if (method !== 'GET' || origin !== location.origin) return
  if (pathname.startsWith('/assets/'))
    event.respondWith(kept(pathname).then(file => file ?? fetch(event.request)))
  else if (destination === 'document' && isAppPage(pathname)) event.respondWith(start(event.request))
})
