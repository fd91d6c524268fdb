import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import type { BrowserContext, Locator, Page, Route } from 'playwright-core'

const pictureFolder = fileURLToPath(new URL('../pictures', import.meta.url))

/** Pixels from the middle of the map. */
interface FromMiddle {
  right: number
  down: number
}

interface PictureFile {
  name: string
  mimeType: string
  buffer: Buffer
}

export const succeeds = (promise: Promise<unknown>) =>
  promise.then(
    () => true,
    () => false,
  )

/** The database's library tells of a read that a full phone has broken off twice: to the reader, and to nobody. */
const readBrokenOff = /^(UnknownError: Connection is closing|AbortError: AbortError$)/

/** A phone with the app, used by the texts on its screen. */
export class Phone {
  readonly errors: string[] = []
  /** What came up for a moment since the last tap. */
  private notices: string[] = []
  private lastTap = { x: 0, y: 0, time: Number.NEGATIVE_INFINITY }

  constructor(
    readonly page: Page,
    private readonly context: BrowserContext,
    private readonly address: string,
  ) {
    page.setDefaultTimeout(60_000)
    page.on('pageerror', error => {
      if (!readBrokenOff.test(String(error))) this.errors.push(String(error))
    })
    page.on('console', message => {
      const [, notice] = /^notice: (.*)/s.exec(message.text()) ?? []
      if (notice) this.notices.push(notice)
    })
  }

  async open(path = '/') {
    await this.page.goto(this.address + path)
  }

  /** Follows a link that opens the app in a tab of its own. */
  async openInNewTab(): Promise<Phone> {
    const opened = this.context.waitForEvent('page')
    await this.page.evaluate(address => void window.open(address, '_blank', 'noopener'), this.address)
    return new Phone(await opened, this.context, this.address)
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

  /**
   * Taps this thing, or whatever bears this text or name and lies on top, as soon as it stands still: in its middle,
   * unless a place within it is given.
   */
  async tap(what: string | RegExp | Locator, position?: { x: number; y: number }) {
    const thing = typeof what === 'string' || what instanceof RegExp ? this.named(what).last() : what
    await thing.waitFor()
    await this.motionsEnd()
    // Looks again when a page has slid over it meanwhile. A trial presses nothing, so no tap comes twice.
    for (let tries = 0; tries < 10; tries++) {
      if (await succeeds(thing.click({ position, trial: true, timeout: 3000 }))) break
    }
    const { x, y } = (await thing.boundingBox()) ?? this.lastTap
    await this.waitForSecondTap(x, y)
    this.notices = []
    await thing.click({ position })
    this.lastTap = { x, y, time: performance.now() }
  }

  /** Two taps on one place within a moment count as one tap of an unsteady finger. */
  private async waitForSecondTap(x: number, y: number) {
    const { lastTap } = this
    const pause = lastTap.time + 400 - performance.now()
    if (pause > 0 && Math.hypot(x - lastTap.x, y - lastTap.y) < 50) await this.page.waitForTimeout(pause)
  }

  /** Taps so often within a moment that it counts as one tap of an unsteady finger. */
  async tapQuickly(what: string | Locator, times: number) {
    const thing = typeof what === 'string' ? this.named(what).last() : what
    const { x, y, width, height } = await this.boxAtRest(thing)
    this.notices = []
    const tap = async (number: number) => {
      await this.page.waitForTimeout(number * 120)
      await this.page.touchscreen.tap(x + width / 2, y + height / 2)
    }
    // A busy phone is still at one tap when the next comes.
    await Promise.all(Array.from({ length: times }, (_, number) => tap(number)))
    await this.motionsEnd()
  }

  /** Where a thing lies that moves no more. Dialogs grow by themselves, which the browser doesn't know as a motion. */
  async boxAtRest(thing: Locator) {
    const measure = async () => {
      await thing.waitFor()
      await this.motionsEnd()
      return (await thing.boundingBox())!
    }
    let before: Awaited<ReturnType<typeof measure>>
    let now = await measure()
    do {
      before = now
      await this.page.waitForTimeout(100)
      now = await measure()
    } while (JSON.stringify(now) !== JSON.stringify(before))
    return now
  }

  /** Finds a place by its name, and opens its page. Then the map below has it in the middle. */
  async find(name: string, kind = '') {
    await this.tap('搜索')
    await this.type('搜索水域、钓点、钓场、渔具店...', name)
    await this.tap(new RegExp(`^${name} *${kind}`))
  }

  /** Taps the map, so many pixels from its middle, until what lies there has been drawn and answers. */
  async tapMap(place: FromMiddle, answer: string) {
    const answered = this.page.getByText(answer).filter({ visible: true }).first()
    for (let tries = 0; tries < 20; tries++) {
      await this.atRest()
      // Presses nothing that has opened over the map.
      await succeeds(this.map.click({ position: this.onMap(place), timeout: 1000 }))
      if (await succeeds(answered.waitFor({ timeout: 1000 }))) return
    }
    await answered.waitFor()
  }

  /** Holds a finger on the map, so many pixels from its middle, until the place there can be used. */
  async pressMap(place: FromMiddle) {
    await this.atRest()
    const position = this.onMap(place)
    await this.map.click({ position, trial: true })
    const finger = await this.context.newCDPSession(this.page)
    await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [position] })
    await this.see('加标记')
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }

  /** Makes a marker, so many pixels from the middle of the map. */
  async markPlace(place: FromMiddle, name?: string, photo?: PictureFile) {
    await this.pressMap(place)
    await this.tap('加标记')
    if (name) await this.type('标记名称', name)
    if (photo) {
      await this.chooseFiles('添加图片', photo)
      await this.page.getByLabel('移除图片').waitFor()
    }
    await this.tap('保存标记')
    await this.see('标记已创建')
    // Until its page has slid away, a finger does not reach the map.
    await this.gone('保存标记')
  }

  /** That of the home page, which fills the screen. */
  private get map() {
    return this.page.locator('.maplibregl-canvas').first()
  }

  private onMap({ right, down }: FromMiddle) {
    const { width, height } = this.page.viewportSize()!
    return { x: width / 2 + right, y: height / 2 + down }
  }

  /** Waits until the screen stands still: nothing slides, comes in or is being drawn. */
  async atRest() {
    let before: Buffer
    let now = await this.page.screenshot()
    do {
      before = now
      await this.page.waitForTimeout(100)
      now = await this.page.screenshot()
    } while (!now.equals(before))
  }

  /** Draws a finger down the screen, slowly enough not to count as a flick. */
  async pullDown(from: number, to: number) {
    await this.draw([180, from], [180, to])
  }

  /** Turns to the next picture, or to the one before. */
  async swipe(way: 'left' | 'right') {
    const [from, to] = way === 'left' ? [330, 40] : [40, 330]
    await this.draw([from, 330], [to, 330])
  }

  private async draw(from: [number, number], to: [number, number]) {
    await this.atRest()
    const finger = await this.context.newCDPSession(this.page)
    const touch = (type: 'touchStart' | 'touchMove', way: number) => {
      const [x, y] = [from[0] + (to[0] - from[0]) * way, from[1] + (to[1] - from[1]) * way]
      return finger.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y }] })
    }
    await touch('touchStart', 0)
    for (let step = 1; step <= 10; step++) {
      await touch('touchMove', step / 10)
      await this.page.waitForTimeout(30)
    }
    await this.page.waitForTimeout(200)
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }

  /** Waits for the map's first complete picture. */
  async mapDrawn() {
    await this.page.waitForFunction(() => performance.getEntriesByName('map-complete').length > 0)
  }

  async tapTab(label: string) {
    await this.tap(this.page.getByRole('navigation').getByRole('button', { name: label }))
  }

  async type(field: string, text: string) {
    await this.page.getByLabel(field).last().fill(text)
  }

  /** The system has ended the app; this is its next start, with the network back. */
  async restart(): Promise<Phone> {
    await this.page.close()
    await this.network(true)
    const phone = new Phone(await this.context.newPage(), this.context, this.address)
    await phone.open()
    return phone
  }

  /** Changes a picture for one of the library. */
  async choosePicture(name: string, file: PictureFile) {
    await this.tap(name)
    await this.chooseFiles('从相册选择', file)
  }

  /** What is tapped opens the browser's own chooser. */
  async chooseFiles(what: string, ...files: PictureFile[]) {
    const chooser = this.page.waitForEvent('filechooser')
    await this.tap(what)
    await (await chooser).setFiles(files)
  }

  /** A start up to the user's own centre, with this number signed in. */
  async startSignedIn(number: string) {
    await this.startAnew()
    await this.tapTab('我的')
    await this.tap('立即登录')
    await this.signIn(number)
    await this.see('退出登录')
  }

  /** Signs in by text message, from the login page on. */
  async signIn(phone = '13900000001') {
    await this.type('请输入手机号', phone)
    const challenge = new Promise<{ gap: number }>((resolve, reject) => {
      const look = async (route: Route) => {
        const response = await route.fetch()
        resolve(await response.json())
        await route.fulfill({ response })
      }
      this.page.route(/stand-in\/captcha/, look, { times: 1 }).catch(reject)
    })
    await this.tap('获取验证码')
    const { gap } = await challenge
    const slider = this.page.getByLabel('滑块')
    await slider.fill(String(gap))
    await slider.press('Enter')
    const message = await this.page
      .getByText(/验证码.*\d{4}/)
      .last()
      .textContent()
    await this.tap(this.page.getByRole('checkbox', { name: '同意用户协议和隐私政策' }))
    const code = this.page.getByLabel('验证码', { exact: true }).last()
    await code.fill(message?.match(/\d{4}/)?.[0] ?? '')
    await code.waitFor({ state: 'detached' })
  }

  async see(text: string | RegExp) {
    if (this.notices.some(notice => (typeof text === 'string' ? notice.includes(text) : text.test(notice))))
      return
    await this.page.getByText(text).filter({ visible: true }).last().waitFor()
  }

  async gone(text: string | RegExp) {
    await this.page.getByText(text).filter({ visible: true }).first().waitFor({ state: 'detached' })
  }

  async back() {
    await this.page.goBack()
    await this.motionsEnd()
  }

  /** Fingers miss what moves, such as a page that slides in, and what lies under one that slides out. */
  private async motionsEnd() {
    await this.page.evaluate(async () => {
      const drawn = () => new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve)))
      // Some go on for ever, or follow the scrolling.
      const ends = ({ effect, playState, timeline }: Animation) =>
        timeline === document.timeline &&
        playState === 'running' &&
        effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY
      let motions: Animation[]
      do {
        await drawn()
        motions = document.getAnimations().filter(ends)
        await Promise.allSettled(motions.map(each => each.finished))
      } while (motions.length > 0)
    })
  }

  /** Carries the phone northwards for so many seconds, at a runner's pace. Gives where it is then. */
  async run(seconds: number, { latitude, longitude } = { latitude: 24.4545, longitude: 118.0745 }) {
    const position = { latitude, longitude, accuracy: 5 }
    for (let second = 0; second < seconds; second++) {
      position.latitude += 5 / 111_195
      await this.context.setGeolocation(position)
      await this.page.waitForTimeout(1000)
    }
    return position
  }

  /** Presses what is named until this text comes up. */
  async hold(name: string, until: string) {
    const { x, y, width, height } = await this.boxAtRest(this.named(name).last())
    await this.page.mouse.move(x + width / 2, y + height / 2)
    await this.page.mouse.down()
    await this.see(until)
    await this.page.mouse.up()
  }

  /** All that the app keeps on the phone, as text. */
  async stored(): Promise<string> {
    return JSON.stringify(await this.context.storageState({ indexedDB: true }))
  }

  /** What browsers do on a full phone. Until the page is loaded anew, they also refuse it any other database. */
  async clearDatabase() {
    await this.page.evaluate(() => {
      const { open } = IDBFactory.prototype
      IDBFactory.prototype.open = function () {
        const request = open.call(this, 'refused')
        request.addEventListener('upgradeneeded', event => {
          event.stopImmediatePropagation()
          request.transaction!.abort()
        })
        return request
      }
    })
    const browser = await this.context.newCDPSession(this.page)
    const about = { origin: new URL(this.address).origin, storageTypes: 'indexeddb' }
    await browser.send('Storage.clearDataForOrigin', about)
  }

  /** Something else happens to the next request of this kind. A route that ends by itself can lose the request behind it. */
  async once(address: string, reply: (route: Route) => Promise<void>) {
    let isDone = false
    await this.page.route(address, route => {
      if (isDone) return route.fallback()
      isDone = true
      return reply(route)
    })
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
      { timeout: 60_000 },
    )
  }

  /** Waits until the browser has kept the whole app for a start without a network. */
  async filesKept() {
    await this.page.waitForFunction(() => performance.getEntriesByName('app-kept').length > 0, undefined, {
      timeout: 60_000,
    })
  }

  /** Takes the graphics away from the map while something happens, as phones do while an app is in the background. */
  async withoutGraphics(happens: () => Promise<unknown> = () => this.page.waitForTimeout(500)) {
    const canvas = this.page.locator('canvas.maplibregl-canvas').last()
    const graphics = await canvas.evaluateHandle((canvas: HTMLCanvasElement) => {
      const found = canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!
      found.loseContext()
      return found
    })
    await happens()
    await graphics.evaluate(found => found.restoreContext())
  }

  /** How bright the map is there, from 0 to 255. */
  async brightness({ right, down }: FromMiddle): Promise<number> {
    await this.atRest()
    const { x, y } = this.onMap({ right, down })
    const picture = await this.page.screenshot({ clip: { x, y, width: 10, height: 10 } })
    const canvas = createCanvas(10, 10).getContext('2d')
    canvas.drawImage(await loadImage(picture), 0, 0)
    const { data } = canvas.getImageData(0, 0, 10, 10)
    return data.reduce((sum, value, index) => (index % 4 === 3 ? sum : sum + value), 0) / 300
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
      .and(this.page.locator(':not(section[inert] *)'))
  }
}
