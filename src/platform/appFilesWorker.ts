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

/** A cache that a sudden power-off has damaged can't be read: what lies there counts as not kept. */
const keptIn = (name: string, path: string): Promise<Response | undefined> =>
  caches
    .open(name)
    .then(cache => cache.match(path, { ignoreVary: true }))
    .catch(() => undefined)

/** The other versions on the phone, the latest first. */
const otherVersions = async () =>
  (await caches.keys().catch(() => []))
    .filter(each => each.startsWith(namesBegin) && each !== version)
    .reverse()

type Read = (name: string, path: string) => Promise<Response | undefined>

async function kept(path: string, read: Read = keptIn): Promise<Response | undefined> {
  const own = await read(version, path)
  if (own) return own
  for (const name of await otherVersions()) {
    const found = await read(name, path)
    if (found) return found
  }
  return undefined
}

let hasDamage = false

/** After a sudden power-off, a file may be there and still break off while it is read. */
const readIn: Read = async (name, path) => {
  const found = await keptIn(name, path)
  const bytes = await found?.arrayBuffer().catch(() => undefined)
  if (found && !bytes) hasDamage = true
  return bytes && new Response(bytes, { headers: found!.headers })
}

async function whole(request: Request | string, signal?: AbortSignal): Promise<Response> {
  const response = await fetch(request, { signal })
  if (response.status >= 400) throw new Error(`${response.status} for ${response.url}`)
  return response
}

/** The network of a harbour or a hotel answers every request with its login page until somebody signs in. */
async function builtFile(request: Request | string, signal?: AbortSignal): Promise<Response> {
  const response = await whole(request, signal)
  if (response.headers.get('content-type')?.includes('html')) throw new Error(`no file at ${response.url}`)
  return response
}

const filesOf = (page: string) => page.match(/\/assets\/[^"]+/g) ?? []

/**
 * The start page of this very version: not that of a newer one, and no notice that the server is away. As a new answer,
 * since browsers refuse to show one that came by a detour.
 */
async function ownStartPage(): Promise<Response> {
  const page = await whole(new Request(startPage, { cache: 'no-cache' }))
  const text = await page.text()
  const files = filesOf(text)
  if (files.length === 0 || !files.every(path => appFiles.paths.includes(path)))
    throw new Error('not the start page of this version')
  return new Response(text, { headers: page.headers })
}

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))

/** Milliseconds that a file may stay silent; by themselves browsers wait for minutes, and all else behind it. */
const longestSilence = 30_000

/** The whole file, however long a thin line takes for it. */
async function fetchWhole(path: string): Promise<Response> {
  const silence = new AbortController()
  const giveUp = () => silence.abort()
  let timer = setTimeout(giveUp, longestSilence)
  try {
    const { body, headers } = await builtFile(new Request(path, { priority: 'low' }), silence.signal)
    const pieces: Uint8Array<ArrayBuffer>[] = []
    for (const reader = body!.getReader(); ; ) {
      const { done, value } = await reader.read()
      if (done) return new Response(new Blob(pieces), { headers })
      pieces.push(value)
      clearTimeout(timer)
      timer = setTimeout(giveUp, longestSilence)
    }
  } finally {
    clearTimeout(timer)
  }
}

/** On a weak network, one of so many requests fails now and then. */
async function fetchPatiently(path: string, tries = 3): Promise<Response> {
  try {
    return await fetchWhole(path)
  } catch (error) {
    if (tries === 1) throw error
    await pause(1000)
    return fetchPatiently(path, tries - 1)
  }
}

/** Few at a time: what the user asks for meanwhile goes first. */
const atOnce = 4

/**
 * Fetches only what is missing, so that an interrupted run goes on. The start page comes last: where it is kept, the
 * version can be used.
 */
async function keep(paths: string[]) {
  const missingPage = (await readIn(version, startPage)) ? undefined : await ownStartPage()
  // The server has just answered. Without a network, a cache that fails once may still be the only copy.
  if (missingPage) await replaceDamaged()
  const cache = await caches.open(version)
  const there = (await cache.keys()).map(({ url }) => new URL(url).pathname)
  const missing = paths.filter(path => !there.includes(path))
  // One damaged file is seldom alone.
  if (hasDamage)
    for (const path of there) if (path !== startPage && !(await readIn(version, path))) missing.push(path)
  async function keepInTurn() {
    for (let path = missing.shift(); path; path = missing.shift()) {
      await cache.put(path, (await kept(path, readIn)) ?? (await fetchPatiently(path)))
    }
  }
  await Promise.all(Array.from({ length: atOnce }, keepInTurn))
  if (missingPage) await cache.put(startPage, missingPage)
}

async function replaceDamaged() {
  try {
    const cache = await caches.open(version)
    await cache.match(startPage)
    await cache.keys()
  } catch {
    await caches.delete(version)
  }
}

/** Milliseconds. The browser finds a new version during a start with the old one, whose map comes first. */
const firstLook = 10_000

/** The first version needs only the files of a start; the others follow. A newer one takes over with all its files. */
async function install() {
  if (registration.active) await pause(firstLook)
  await keep(registration.active ? appFiles.paths : appFiles.start)
  await skipWaiting()
}

/** The files of the last usable version stay, as open windows may still run it. */
async function takeOver() {
  let hasFormer = false
  for (const name of await otherVersions()) {
    const isFormer = !hasFormer && (await keptIn(name, startPage)) !== undefined
    if (isFormer) hasFormer = true
    else await caches.delete(name)
  }
  await clients.claim()
}

/** A newer start page is of use only with its scripts. */
async function newest(request: Request): Promise<Response> {
  const page = await whole(request)
  const files = filesOf(await page.clone().text())
  if (!files.some(path => path.endsWith('.js'))) throw new Error('not the start page')
  await Promise.all(files.map(async path => (await kept(path)) ?? (await builtFile(path)).blob()))
  return page
}

async function start(request: Request): Promise<Response> {
  const last = await kept(startPage, readIn)
  if (!last) return fetch(request)
  const late = new Promise<Response>(resolve => setTimeout(resolve, patience, last))
  return Promise.race([newest(request).catch(() => last), late])
}

/** For a script that reads a file as a whole: a damaged one comes anew, and is kept in its place. */
async function readable(path: string, request: Request): Promise<Response> {
  const file = await kept(path, readIn)
  if (file) return file
  const isDamaged = await kept(path)
  const fresh = await (isDamaged ? builtFile(request) : fetch(request))
  if (isDamaged) await (await caches.open(version)).put(path, fresh.clone()).catch(() => undefined)
  return fresh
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
    event.respondWith(
      destination === ''
        ? readable(pathname, event.request)
        : kept(pathname).then(file => file ?? fetch(event.request)),
    )
  else if (destination === 'document' && isAppPage(pathname)) event.respondWith(start(event.request))
})
