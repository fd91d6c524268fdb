import { type ChildProcess, spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { type AddressInfo, connect, createServer, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

const pictureFolder = fileURLToPath(new URL('../../pictures', import.meta.url))

/** Milliseconds for whatever a user waits for, on a busy machine. */
const patience = 60_000
const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))

/**
 * It stands at the west shore of 厦门, and walks northwards when it is told to. Whoever is to choose a photo chooses its
 * only one after a while: the browser shows its chooser only within a tap, and forgets a field that hangs nowhere.
 */
const script = `
  const place = { latitude: 24.4545, longitude: 118.0745, accuracy: 5 }
  const tell = told => told({ coords: { ...place }, timestamp: Date.now() })
  const watches = []
  window.walk = metres => {
    place.latitude += metres / 111195
    watches.forEach(tell)
  }
  window.faults = []
  addEventListener('error', ({ message }) => message && faults.push(message))
  addEventListener('unhandledrejection', ({ reason }) => faults.push(String(reason)))
  Object.defineProperty(navigator, 'geolocation', { value: {
    getCurrentPosition: told => void setTimeout(tell, 100, told),
    watchPosition: told => (setTimeout(tell, 100, told), watches.push(told)),
    clearWatch: id => { watches[id - 1] = () => {} },
  } })
  const photo = new Promise(done => addEventListener('load', () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 900, height: 600 })
    canvas.getContext('2d').fillRect(0, 0, 900, 600)
    canvas.toBlob(file => done(new File([file], '1000012345.jpg', { type: file.type })), 'image/jpeg')
  }))
  HTMLInputElement.prototype.click = async function () {
    if (!navigator.userActivation.isActive) return void faults.push('no chooser without a tap')
    const chosen = new DataTransfer()
    chosen.items.add(await photo)
    await new Promise(done => setTimeout(done, 1000))
    if (!this.isConnected) return
    this.files = chosen.files
    this.dispatchEvent(new Event('change'))
  }
  const ask = fetch
  window.fetch = async (...question) => {
    const answer = await ask(...question)
    if (/captcha$/.test(answer.url)) window.gap = (await answer.clone().json()).gap
    return answer
  }`

/** What is seen and can be tapped: pages below the top one are inert. */
const shown = `each => !each.closest('[inert]') && each.checkVisibility()`
const labelled = (name: string | RegExp) =>
  `[...document.querySelectorAll('button, a, [role=button], [role=checkbox], input[type=checkbox]')].filter(${shown})
    .findLast(each => ${name instanceof RegExp ? name : `/^${name.replace(/[+]/g, '[+]')}$/`}.test((each.ariaLabel ?? each.textContent).trim()))`

/** A phone whose browser is WebKit, used by the words on its screen. */
export class WebkitPhone {
  private readonly folder = mkdtempSync(join(tmpdir(), 'webkit-phone-'))
  private driver?: ChildProcess
  private driverAddress = ''
  private session = ''
  private address = ''
  private isConnected = true
  private readonly lines = new Set<Socket>()
  /** Between phone and server. */
  private readonly network = createServer(near => {
    const far = connect(Number(new URL(this.server).port), '127.0.0.1')
    for (const [one, other] of [
      [near, far],
      [far, near],
    ] as const) {
      this.lines.add(one)
      one.on('error', () => other.destroy())
      one.on('close', () => {
        this.lines.delete(one)
        other.destroy()
      })
      one.pipe(other)
    }
    if (!this.isConnected) near.destroy()
  })

  constructor(private readonly server: string) {}

  async start() {
    const ports = [await freePort(), await freePort()] as const
    await new Promise<void>(ready => this.network.listen(ports[0], '127.0.0.1', ready))
    this.address = `http://127.0.0.1:${ports[0]}`
    this.driverAddress = `http://127.0.0.1:${ports[1]}`
    const screen = ['-a', '-s', '-screen 0 800x900x24']
    this.driver = spawn('xvfb-run', [...screen, 'WebKitWebDriver', `--port=${ports[1]}`], {
      env: { ...process.env, PHONE_SCRIPT: script, PHONE_FOLDER: this.folder, LIBGL_ALWAYS_SOFTWARE: '1' },
      stdio: 'ignore',
      // Ends with all that it has started.
      detached: true,
    })
    await this.launch()
  }

  private async launch() {
    const binary = fileURLToPath(new URL('window.py', import.meta.url))
    const wishes = { browserName: 'phone', 'webkitgtk:browserOptions': { binary, args: [] } }
    await keepTrying(async () => {
      this.session = ''
      const { sessionId } = await this.ask('POST', '', { capabilities: { alwaysMatch: wishes } })
      this.session = `/${sessionId}`
      // One that the last browser still answers has no window.
      await this.ask('GET', '/window')
    })
  }

  async close() {
    await this.ask('DELETE', '').catch(() => undefined)
    if (this.driver?.pid) process.kill(-this.driver.pid)
    this.network.close()
    for (const line of this.lines) line.destroy()
    await pause(500)
    rmSync(this.folder, { recursive: true, force: true, maxRetries: 5 })
  }

  /** The system has ended the browser; this is its next start. */
  async restart() {
    // It closes the window, and then looks for it.
    await this.ask('DELETE', '').catch(() => undefined)
    await this.launch()
    await this.open()
  }

  /** Cuts the phone off, or connects it again. */
  connect(isConnected: boolean) {
    this.isConnected = isConnected
    if (!isConnected) for (const line of this.lines) line.destroy()
  }

  /** Nobody touches it for so many milliseconds. */
  rest = pause

  open = (path = '/') => this.ask('POST', '/url', { url: this.address + path })

  back = () => this.ask('POST', '/back', {})

  async tap(name: string | RegExp) {
    await this.until(labelled(name))
    // A finger misses what moves.
    const places: unknown[] = []
    do {
      places.push(await this.evaluate(`JSON.stringify(${labelled(name)}?.getBoundingClientRect())`))
      await pause(300)
    } while (places.at(-1) !== places.at(-2))
    // What opens may still lie over it.
    await keepTrying(async () => {
      const found = await this.evaluate(labelled(name))
      await this.ask('POST', `/element/${Object.values(found as object)[0]}/click`, {})
    })
    // Two taps on one place within a moment count as one.
    await pause(500)
  }

  async hold(name: string) {
    await this.until(labelled(name))
    const origin = await this.evaluate(labelled(name))
    const actions = [
      { type: 'pointerMove', origin, x: 0, y: 0 },
      { type: 'pointerDown', button: 0 },
      { type: 'pause', duration: 2500 },
      { type: 'pointerUp', button: 0 },
    ]
    await this.ask('POST', '/actions', { actions: [{ type: 'pointer', id: 'finger', actions }] })
  }

  async see(text: string) {
    await this.until(`[...document.querySelectorAll('body *')].filter(${shown})
      .some(each => each.textContent.includes(${JSON.stringify(text)}))`)
  }

  async type(field: string, text: string) {
    const named = `[...document.querySelectorAll('input, textarea')].filter(${shown})
      .findLast(each => (each.ariaLabel ?? each.placeholder) === ${JSON.stringify(field)})`
    await this.until(named)
    const found = await this.evaluate(named)
    await this.ask('POST', `/element/${Object.values(found as object)[0]}/value`, { text })
  }

  /** Signs in by the code that the server sends. */
  async signIn(number: string, code: () => string | undefined) {
    await this.type('请输入手机号', number)
    await this.tap('获取验证码')
    await this.until('document.querySelector("[aria-label=滑块]:enabled") && window.gap')
    await this.evaluate(`(() => {
      const slider = document.querySelector('[aria-label=滑块]')
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value').set.call(slider, gap)
      slider.dispatchEvent(new Event('input', { bubbles: true }))
      setTimeout(() => slider.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })), 100)
    })()`)
    while (!code()) await pause(100)
    await this.tap('同意用户协议和隐私政策')
    await this.type('验证码', code()!)
    await this.until('!document.querySelector("[aria-label=验证码]")')
  }

  /** Waits until this JavaScript is true in the page. */
  async until(condition: string) {
    const end = Date.now() + patience
    while (!(await this.evaluate(`Boolean(${condition})`).catch(() => false))) {
      if (Date.now() > end) {
        await this.picture('failed in webkit')
        throw new Error(`The phone never came to this: ${condition}`)
      }
      await pause(100)
    }
  }

  evaluate = (expression: string): Promise<unknown> =>
    this.ask('POST', '/execute/sync', { script: `return ${expression}`, args: [] })

  /** What went wrong in the page. */
  faults = () => this.evaluate('faults')

  async picture(name: string) {
    mkdirSync(pictureFolder, { recursive: true })
    writeFileSync(`${pictureFolder}/${name}.png`, await this.ask('GET', '/screenshot'), 'base64')
  }

  // biome-ignore lint/suspicious/noExplicitAny: each question has an answer of its own.
  private async ask(method: string, path: string, body?: object): Promise<any> {
    const answer = await fetch(`${this.driverAddress}/session${this.session}${path}`, {
      method,
      body: body && JSON.stringify(body),
    })
    const { value } = await answer.json()
    if (value?.error) throw new Error(`${value.error}: ${value.message}`)
    return value
  }
}

async function keepTrying<T>(act: () => Promise<T>): Promise<T> {
  for (const end = Date.now() + patience; ; await pause(200))
    try {
      return await act()
    } catch (error) {
      if (Date.now() > end) throw error
    }
}

async function freePort(): Promise<number> {
  const probe = createServer()
  await new Promise<void>(ready => probe.listen(0, '127.0.0.1', ready))
  const { port } = probe.address() as AddressInfo
  await new Promise(closed => probe.close(closed))
  return port
}
