/*
 * Opens a browser page in which the app's modules run as they do inside the Android app, without a
 * phone. Capacitor's own script is loaded before the page and finds a bridge that posts each order
 * to /phone on a local server. That server sends the request from Node and returns the answer,
 * which the bridge hands back under the same callback id. Other requests go to Vite, which serves
 * the sources, except for the start page, which imports the wanted modules.
 */
import { readFileSync } from 'node:fs'
import http, { type IncomingHttpHeaders, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { buffer } from 'node:stream/consumers'
import { fileURLToPath } from 'node:url'
import { chromium } from 'playwright-core'
import { createServer } from 'vite'
import { findChromium } from '../scripts/chromium'

const root = fileURLToPath(new URL('..', import.meta.url))
const bridge = readFileSync(
  `${root}/node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js`,
  'utf8',
)

/** What the app's scripts hand over for the phone to send. */
interface Order {
  url: string
  method: string
  headers: Record<string, string>
  data?: unknown
  dataType?: string
}
interface FormPart {
  key: string
  value: string
  type: 'string' | 'base64File'
  contentType: string
  fileName: string
}

/** Plays Android: whatever it can't send, it sends wrongly, without a word. */
function sentBytes({ data, dataType, headers }: Order): Buffer {
  // A file comes as base64 and becomes its bytes again. What is neither file nor form goes out as
  // text, and an object as JSON.
  if (dataType === 'file') return Buffer.from(String(data), 'base64')
  if (dataType !== 'formData') return Buffer.from(typeof data === 'string' ? data : JSON.stringify(data))
  // Taken from the header that the scripts wrote, so that header and body agree. With boundary=abc
  // each part begins with --abc, and the body ends with --abc--.
  const boundary = `--${headers['Content-Type']!.split('boundary=')[1]}`
  const parts = (data as FormPart[]).flatMap(({ key, value, type, fileName, contentType }) => {
    const isFile = type === 'base64File'
    const about = isFile ? `; filename="${fileName}"\r\nContent-Type: ${contentType}` : ''
    // Of each letter only the lower half is written.
    const head = `${boundary}\r\nContent-Disposition: form-data; name="${key}"${about}\r\n\r\n`
    // Written as latin1, 鱼 (U+9C7C) keeps only 7C and arrives as "|". The value is not affected:
    // text goes as UTF-8, and a file is decoded from base64.
    return [Buffer.from(head, 'latin1'), Buffer.from(value, isFile ? 'base64' : 'utf8'), Buffer.from('\r\n')]
  })
  return Buffer.concat([...parts, Buffer.from(`${boundary}--\r\n`)])
}

/**
 * Sends from Node, where the browser's rules for foreign servers don't apply. Any status counts as
 * an answer, even 405; only a broken connection rejects. The body is gathered whole, so a reply
 * that never ends never comes back from here.
 */
async function send(url: string, method: string, headers: IncomingHttpHeaders, body?: Buffer) {
  const answer = await new Promise<IncomingMessage>((resolve, reject) =>
    http.request(url, { method, headers }, resolve).on('error', reject).end(body),
  )
  return { status: answer.statusCode!, type: answer.headers['content-type'], body: await buffer(answer) }
}

async function playPhone(request: IncomingMessage, response: ServerResponse, next: () => void) {
  const { pathname, searchParams } = new URL(request.url!, 'http://localhost')
  if (pathname === '/_capacitor_http_interceptor_') {
    // Only the address and the method are passed on, without the page's headers. The address is
    // the decoded value of `u`, including a question mark within it.
    const { status, type, body } = await send(searchParams.get('u')!, request.method!, {})
    response.writeHead(status, { 'Content-Type': type }).end(body)
  } else if (pathname === '/phone') {
    const order: Order = JSON.parse((await buffer(request)).toString())
    try {
      const { status, type, body } = await send(order.url, order.method, order.headers, sentBytes(order))
      const data = type === 'application/json' ? JSON.parse(body.toString()) : body.toString()
      const answer = { status, url: order.url, headers: { 'Content-Type': type }, data }
      response.end(JSON.stringify({ success: true, data: answer }))
    } catch {
      // A failed request is told within an ordinary reply, by `success: false`, so the bridge can
      // pass it on to the call that waits for it.
      const error = { message: 'Failed to connect', code: 'ConnectException' }
      response.end(JSON.stringify({ success: false, error }))
    }
  } else next()
}

/** Runs before the page: Capacitor's own script, which finds a phone to talk to. */
const phone = `{
  const real = fetch
  window.WEBVIEW_SERVER_URL = location.origin
  window.CapacitorHttpAndroidInterface = { isEnabled: () => true }
  window.androidBridge = {
    async postMessage(order) {
      const { callbackId, options } = JSON.parse(order)
      const answer = await real('/phone', { method: 'POST', body: JSON.stringify(options) })
      window.Capacitor.fromNative({ callbackId, ...(await answer.json()) })
    },
  }
}
${bridge}`

/** A page that runs in the packaged app, and has what these modules export in its global `app`. */
export async function openPackagedApp(modules: string[]) {
  // As middleware Vite opens no port of its own; it turns sources into browser modules when they
  // are asked for. The project's configuration file is not read.
  const vite = await createServer({
    root,
    configFile: false,
    appType: 'custom',
    logLevel: 'warn',
    optimizeDeps: { noDiscovery: true },
    server: { middlewareMode: true, hmr: false, ws: false, watch: null },
  })
  // Within the template below, the list joins itself with commas: a and b become ...await
  // import('/src/a.ts'),...await import('/src/b.ts'). If two modules export the same name, the
  // later one wins.
  const imports = modules.map(module => `...await import('/src/${module}.ts')`)
  const files = http.createServer((request, response) =>
    playPhone(request, response, () => {
      if (request.url !== '/') return vite.middlewares(request, response)
      response.setHeader('Content-Type', 'text/html')
      response.end(`<script type="module">window.app = { ${imports} }</script>`)
    }).catch(() => response.destroy()),
  )
  const address = await listen(files)
  const browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage()
  // The clock and the script are set up before the page is opened, so that the modules find both
  // when they load.
  await page.clock.install()
  await page.addInitScript(phone)
  await page.goto(address)
  // `app` is assigned only after all the imports have finished, so from here on every module is
  // ready.
  await page.waitForFunction('window.app')
  const close = async () => {
    await browser.close()
    files.close()
    await vite.close()
  }
  return { page, close }
}

export async function listen(server: http.Server): Promise<string> {
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await new Promise<void>(listening => server.listen(0, '127.0.0.1', listening))
  return `http://localhost:${(server.address() as AddressInfo).port}`
}
