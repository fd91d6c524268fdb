import type { Page } from 'playwright-core'
import { watchThread } from './threadWork'

export interface Motion {
  /** Milliseconds from one frame to the next, half of them less. */
  frame: number
  /** The slowest frames but one in twenty. */
  slowFrame: number
  /** Milliseconds that the page's own thread worked for a frame. */
  frameWork: number
}

/** Lets a finger pan and two fingers zoom, the same way on every page. */
export async function moveMap(page: Page): Promise<Motion> {
  const worked = await watchThread(page)
  const browser = await page.context().newCDPSession(page)
  const middle = { x: 187, y: 300 }
  const pan = (xDistance: number, yDistance: number) =>
    browser.send('Input.synthesizeScrollGesture', { ...middle, xDistance, yDistance, speed: 700 })
  const pinch = (scaleFactor: number) =>
    browser.send('Input.synthesizePinchGesture', { ...middle, scaleFactor, relativeSpeed: 500 })

  await page.evaluate(recordFrames)
  const before = await worked()
  await pan(-250, 150)
  await pinch(0.4)
  await pan(200, 250)
  await pinch(2.5)
  await pan(50, -400)
  const work = (await worked()) - before
  const frames = (await page.evaluate(() => (window as unknown as { frames: number[] }).frames)).slice(2)
  const sorted = frames.toSorted((a, b) => a - b)
  const share = (part: number) => sorted[Math.floor(sorted.length * part)]!
  return { frame: share(0.5), slowFrame: share(0.95), frameWork: work / frames.length }
}

function recordFrames() {
  const frames: number[] = []
  let last = performance.now()
  const record = (now: number) => {
    frames.push(now - last)
    last = now
    requestAnimationFrame(record)
  }
  requestAnimationFrame(record)
  Object.assign(window, { frames })
}
