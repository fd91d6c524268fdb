import { fileURLToPath } from 'node:url'
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core'
import { onTestFailed } from 'vitest'
import { findChromium } from '../scripts/chromium'
import { Phone } from './phone'

/** Its folder "fonts" lets the browser write Chinese, also on a machine that has no such fonts of its own. */
const chineseFonts = fileURLToPath(new URL('../node_modules/@embedpdf/fonts-sc', import.meta.url))

const browsers = new Map<PhoneOptions['camera'], Promise<Browser>>()

function launch(camera: PhoneOptions['camera']): Promise<Browser> {
  const running = browsers.get(camera)
  if (running) return running
  const browser = chromium.launch(browserOptions(camera))
  browsers.set(camera, browser)
  return browser
}

const browserOptions = (camera?: PhoneOptions['camera']) => ({
  executablePath: findChromium(),
  env: { ...process.env, XDG_DATA_HOME: chineseFonts },
  args: [
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    '--no-first-run',
    ...(camera ? ['--use-fake-device-for-media-stream'] : []),
    ...(typeof camera === 'string' ? [`--use-file-for-fake-video-capture=${camera}`] : []),
  ],
})

/** `SLOW=4` makes the phones so many times slower than the machine. */
const slowness = Number(process.env.SLOW ?? 1)
/** `QUICK=5` plays a machine so many times quicker: all that moves by itself takes so much longer beside it. */
const quickness = Number(process.env.QUICK ?? 1)

async function setPace(page: Page) {
  const browser = await page.context().newCDPSession(page)
  if (slowness > 1) await browser.send('Emulation.setCPUThrottlingRate', { rate: slowness })
  if (quickness > 1) {
    await browser.send('Animation.enable')
    await browser.send('Animation.setPlaybackRate', { playbackRate: 1 / quickness })
  }
}

/** In the app's own page: of what another one stores just before it is closed, the browser loses long texts. */
function storeTexts(texts: Record<string, string>) {
  if (location.protocol !== 'http:' || localStorage.length > 0) return
  for (const [key, text] of Object.entries(texts)) localStorage.setItem(key, text)
}

/** Repeats in the console what comes up for a moment, so that a test hears of it however busy the machine is. */
function tellNotices() {
  const tell = (node: Node) => {
    if (node instanceof Element && node.role === 'status') console.debug(`notice: ${node.textContent}`)
  }
  const observer = new MutationObserver(changes => {
    for (const { addedNodes } of changes) addedNodes.forEach(tell)
  })
  observer.observe(document, { childList: true, subtree: true })
}

/** Takes away what browsers got after Chromium 114 and Safari 15.4, which some phones can't leave. */
function growOld() {
  const later: [thing: object | undefined, ...names: string[]][] = [
    [AbortSignal, 'any', 'timeout'],
    [Array.prototype, 'toSorted', 'toReversed', 'toSpliced', 'with'],
    [URL, 'canParse', 'parse'],
    [Object, 'groupBy'],
    [Map, 'groupBy'],
    [Promise, 'withResolvers', 'try'],
    [Array, 'fromAsync'],
    [RegExp, 'escape'],
    [Math, 'f16round', 'sumPrecise'],
    [Error, 'isError'],
    [Uint8Array, 'fromBase64', 'fromHex'],
    [Uint8Array.prototype, 'toBase64', 'toHex', 'setFromBase64', 'setFromHex'],
    [Set.prototype, 'union', 'intersection', 'difference', 'symmetricDifference'],
    [Set.prototype, 'isSubsetOf', 'isSupersetOf', 'isDisjointFrom'],
    [Element.prototype, 'setHTMLUnsafe', 'setHTML', 'getHTML', 'moveBefore'],
    [Document, 'parseHTMLUnsafe', 'parseHTML'],
    [Response.prototype, 'bytes'],
    [Request.prototype, 'bytes'],
    [Blob.prototype, 'bytes'],
    [Intl, 'DurationFormat'],
    [(globalThis as { scheduler?: object }).scheduler, 'yield'],
    [
      globalThis,
      'OffscreenCanvas',
      'Iterator',
      'Float16Array',
      'CookieStore',
      'cookieStore',
      'ViewTransition',
    ],
  ]
  const iterators = Object.getPrototypeOf(Object.getPrototypeOf([][Symbol.iterator]()))
  for (const name of Object.getOwnPropertyNames(iterators)) if (name !== 'constructor') delete iterators[name]
  for (const [thing, ...names] of later)
    if (thing) for (const name of names) delete (thing as Record<string, unknown>)[name]
}

/** Sets the phone's clock, by so many milliseconds. */
function setClock(ahead: number) {
  const Real = Date
  globalThis.Date = class extends Real {
    constructor(...given: []) {
      super(...((given.length > 0 ? given : [Real.now() + ahead]) as []))
    }
    static override now = () => Real.now() + ahead
  } as DateConstructor
}

export interface PhoneOptions {
  width?: number
  height?: number
  /** As sharp as a phone, for pictures. Drawn without a graphics card, the map then takes four times the work. */
  sharp?: boolean
  /** Where the phone says that it is; 厦门's west shore unless told otherwise. Refused when null. */
  position?: { latitude: number; longitude: number } | null
  /** Whether it has a camera: one that sees a moving test picture, or what a file of JPEGs shows. */
  camera?: boolean | string
  /** Whether its browser knows no more than Chromium 114 and Safari 15.4. `OLD=1` makes all phones so. */
  old?: boolean
}

/** Phones that use the app of one server. */
export class Phones {
  private readonly contexts: BrowserContext[] = []
  /** Milliseconds by which the clocks of these phones are ahead of the machine's. */
  protected readonly ahead: number = 0

  constructor(protected address = '') {}

  /** @param texts what earlier runs of the app have left in the browser's local storage, by key */
  async phone(options: PhoneOptions = {}, texts: Record<string, string> = {}): Promise<Phone> {
    const browser = await launch(options.camera ?? false)
    const context = await browser.newContext(phoneOptions(options))
    await context.addInitScript(storeTexts, texts)
    return this.use(context, options)
  }

  /** A phone whose browser can be killed: what it has stored lies in this folder. */
  async keptPhone(folder: string, options?: PhoneOptions): Promise<Phone> {
    const all = { ...browserOptions(), ...phoneOptions(options) }
    return this.use(await chromium.launchPersistentContext(folder, all), options)
  }

  private async use(
    context: BrowserContext,
    { old = Boolean(process.env.OLD) }: PhoneOptions = {},
  ): Promise<Phone> {
    this.contexts.push(context)
    if (old) await context.addInitScript(growOld)
    if (this.ahead > 0) await context.addInitScript(setClock, this.ahead)
    // Else the browser forgets after 250 files, most of them tiles, which scripts have come.
    await context.addInitScript(() => performance.setResourceTimingBufferSize(10_000))
    await context.addInitScript(tellNotices)
    context.on('page', setPace)
    const phone = new Phone(await context.newPage(), context, this.address)
    onTestFailed(async ({ task }) => {
      if (!phone.page.isClosed()) await phone.picture(`failed ${task.name}`)
    })
    return phone
  }

  async close() {
    for (const context of this.contexts) await context.close()
    for (const browser of browsers.values()) await (await browser).close()
    browsers.clear()
  }
}

export const phoneOptions = ({
  width = 375,
  height = 667,
  sharp = false,
  position,
  camera = false,
}: PhoneOptions = {}) => ({
  viewport: { width, height },
  deviceScaleFactor: sharp ? 2 : 1,
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
  timezoneId: 'Asia/Shanghai',
  permissions: [...(position === null ? [] : ['geolocation']), ...(camera ? ['camera'] : [])],
  geolocation: position === null ? undefined : (position ?? { latitude: 24.4545, longitude: 118.0745 }),
})
