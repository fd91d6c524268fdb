import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core'
import { onTestFailed } from 'vitest'
import { findChromium } from '../scripts/chromium'
import { buildApp } from '../server/app'

const builtApp = fileURLToPath(new URL('../dist', import.meta.url))
export const pictureFolder = fileURLToPath(new URL('../pictures', import.meta.url))

let browser: Promise<Browser> | undefined
const launch = () => {
  browser ??= chromium.launch({
    executablePath: findChromium(),
    args: [
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--no-first-run',
    ],
  })
  return browser
}

export async function closeBrowser() {
  await (await browser)?.close()
  browser = undefined
}

export interface PhoneOptions {
  width?: number
  height?: number
  /** Where the phone says that it is; 厦门's west shore unless told otherwise. Refused when null. */
  position?: { latitude: number; longitude: number } | null
}

/** A real server with a store of its own, and phones that use the built app on it. */
export class TestWorld {
  private readonly contexts: BrowserContext[] = []

  private constructor(
    readonly address: string,
    private readonly close: () => Promise<unknown>,
  ) {}

  static async start(): Promise<TestWorld> {
    process.env.TZ = 'Asia/Shanghai'
    const { app } = await buildApp({ appFolder: builtApp })
    const address = await app.listen({ port: 0, host: '127.0.0.1' })
    return new TestWorld(address, () => app.close())
  }

  async phone({ width = 375, height = 667, position }: PhoneOptions = {}): Promise<Phone> {
    const context = await (await launch()).newContext({
      viewport: { width, height },
      deviceScaleFactor: 2,
      hasTouch: true,
      isMobile: true,
      locale: 'zh-CN',
      timezoneId: 'Asia/Shanghai',
      permissions: position === null ? [] : ['geolocation'],
      geolocation: position === null ? undefined : (position ?? { latitude: 24.4545, longitude: 118.0745 }),
    })
    this.contexts.push(context)
    const phone = new Phone(await context.newPage(), context, this.address)
    if (process.env.VITEST) onTestFailed(({ task }) => phone.picture(`failed ${task.name}`))
    return phone
  }

  async stop() {
    for (const context of this.contexts) await context.close()
    await this.close()
  }
}

/** Speaks the app's words; a road through the app is a few of its lines. */
export class Phone {
  readonly errors: string[] = []

  constructor(
    readonly page: Page,
    private readonly context: BrowserContext,
    private readonly address: string,
  ) {
    page.setDefaultTimeout(15_000)
    page.on('pageerror', error => this.errors.push(String(error)))
  }

  async open(path = '/') {
    await this.page.goto(this.address + path)
  }

  async agree() {
    await this.tap('同意并继续')
    await this.see('地图')
  }

  /** A first start up to the main screen. */
  async startAnew() {
    await this.open()
    await this.agree()
  }

  /** Taps whatever bears this text or name and lies on top. */
  async tap(name: string | RegExp) {
    await this.named(name).last().click()
  }

  async tapTab(label: string) {
    await this.page.getByRole('navigation').getByRole('button', { name: label }).click()
  }

  async type(field: string, text: string) {
    await this.page.getByLabel(field).last().fill(text)
  }

  /** Signs in by text message, from the login page on. */
  async signIn(phone = '13900000001') {
    await this.type('请输入手机号', phone)
    const challenge = this.page.waitForResponse(/stand-in\/captcha/)
    await this.tap('获取验证码')
    const { gap } = await (await challenge).json()
    const slider = this.page.getByLabel('滑块')
    await slider.fill(String(gap))
    await slider.press('Enter')
    const message = await this.page
      .getByText(/验证码.*\d{4}/)
      .last()
      .textContent()
    await this.type('验证码', message?.match(/\d{4}/)?.[0] ?? '')
    await this.page.getByRole('checkbox', { name: '同意用户协议和隐私政策' }).click()
    await this.tap('立即登录')
  }

  async see(text: string | RegExp) {
    await this.page.getByText(text).filter({ visible: true }).last().waitFor()
  }

  async gone(text: string | RegExp) {
    await this.page.getByText(text).filter({ visible: true }).first().waitFor({ state: 'detached' })
  }

  async back() {
    await this.page.goBack()
  }

  /** Cuts the phone off, or connects it again. */
  async network(connected: boolean) {
    await this.context.setOffline(!connected)
  }

  /** Waits until a page's script has come in the background. */
  async loaded(script: string) {
    await this.page.waitForFunction(
      name => performance.getEntriesByType('resource').some(each => each.name.includes(name)),
      script,
    )
  }

  async picture(name: string) {
    mkdirSync(pictureFolder, { recursive: true })
    await this.page.screenshot({ path: `${pictureFolder}/${name}.png` })
  }

  private named(name: string | RegExp) {
    return this.page
      .getByRole('button', { name })
      .or(this.page.getByRole('link', { name }))
      .or(this.page.getByText(name, { exact: typeof name === 'string' }))
      .filter({ visible: true })
  }
}
