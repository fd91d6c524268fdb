import { fileURLToPath } from 'node:url'
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, onTestFailed } from 'vitest'
import { findChromium } from '../scripts/chromium'
import type { ServerParts } from '../server/api'
import { buildApp } from '../server/app'
import type { NewCatch } from '../server/catches/catches'
import { Phone } from './phone'

/** Tiles are drawn once for all tests, and kept for the next run. */
const drawingsFolder = fileURLToPath(new URL('../data/test', import.meta.url))
const builtApp = fileURLToPath(new URL('../dist', import.meta.url))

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

async function closeBrowsers() {
  for (const browser of browsers.values()) await (await browser).close()
  browsers.clear()
}

/** `SLOW=4` makes the phones so many times slower than the machine. */
const slowness = Number(process.env.SLOW ?? 1)

async function slowDown(page: Page) {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setCPUThrottlingRate', { rate: slowness })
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

interface PhoneOptions {
  width?: number
  height?: number
  /** As sharp as a phone, for pictures. Drawn without a graphics card, the map then takes four times the work. */
  sharp?: boolean
  /** Where the phone says that it is; 厦门's west shore unless told otherwise. Refused when null. */
  position?: { latitude: number; longitude: number } | null
  /** Whether it has a camera: one that sees a moving test picture, or what a file of JPEGs shows. */
  camera?: boolean | string
}

/** A real server with a store of its own, and phones that use the built app on it. */
class TestWorld {
  private readonly contexts: BrowserContext[] = []

  private static later = 0

  private constructor(
    readonly address: string,
    private readonly server: ServerParts,
  ) {}

  static async start(): Promise<TestWorld> {
    process.env.TZ = 'Asia/Shanghai'
    const server = await buildApp({
      sampleWorld: true,
      appFolder: builtApp,
      drawingsFolder,
      now: () => Date.now() + TestWorld.later,
    })
    const address = await server.app.listen({ port: 0, host: '127.0.0.1' })
    return new TestWorld(address, server)
  }

  /** From now on the server sends a number that has just got a code another one. */
  minuteLater() {
    TestWorld.later += 61_000
  }

  /** From now on the server knows none of the logins that it gave. */
  endLogins() {
    this.minuteLater()
    this.server.database.run('DELETE FROM sessions')
  }

  /** Somebody has caught something. Gives the number of his catch. */
  publishCatch(made: NewCatch): number {
    return this.server.catches.publish(made)
  }

  /** How many catches phones have published. */
  publishedCatches(): number {
    return this.server.database.all('SELECT id FROM catches WHERE draft_id IS NOT NULL').length
  }

  /** How many pictures the image host has got from phones. */
  uploadedPictures(): number {
    return this.server.database.all('SELECT name FROM pictures').length
  }

  async phone(options: PhoneOptions = {}): Promise<Phone> {
    const browser = await launch(options.camera ?? false)
    return this.use(await browser.newContext(phoneOptions(options)))
  }

  /** A phone whose browser can be killed: what it has stored lies in this folder. */
  async keptPhone(folder: string, options?: PhoneOptions): Promise<Phone> {
    const all = { ...browserOptions(), ...phoneOptions(options) }
    return this.use(await chromium.launchPersistentContext(folder, all))
  }

  private async use(context: BrowserContext): Promise<Phone> {
    this.contexts.push(context)
    // Else the browser forgets after 250 files, most of them tiles, which scripts have come.
    await context.addInitScript(() => performance.setResourceTimingBufferSize(10_000))
    await context.addInitScript(tellNotices)
    if (slowness > 1) context.on('page', slowDown)
    const phone = new Phone(await context.newPage(), context, this.address)
    onTestFailed(async ({ task }) => {
      if (!phone.page.isClosed()) await phone.picture(`failed ${task.name}`)
    })
    return phone
  }

  async stop() {
    for (const context of this.contexts) await context.close()
    await this.server.app.close()
  }
}

const phoneOptions = ({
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

/** One world for the tests of a file. */
export function testWorld(): Pick<
  TestWorld,
  | 'phone'
  | 'keptPhone'
  | 'minuteLater'
  | 'endLogins'
  | 'publishCatch'
  | 'publishedCatches'
  | 'uploadedPictures'
> {
  let world: TestWorld
  beforeAll(async () => {
    world = await TestWorld.start()
  })
  // Who signs in again gets no second code within a minute.
  beforeEach(({ task }) => {
    if (task.result?.retryCount) world.minuteLater()
  })
  afterAll(async () => {
    await world.stop()
    await closeBrowsers()
  })
  return {
    phone: options => world.phone(options),
    minuteLater: () => world.minuteLater(),
    keptPhone: (folder, options) => world.keptPhone(folder, options),
    endLogins: () => world.endLogins(),
    publishCatch: made => world.publishCatch(made),
    publishedCatches: () => world.publishedCatches(),
    uploadedPictures: () => world.uploadedPictures(),
  }
}
