import type { Page } from 'playwright-core'
import { pause } from '../../src/common/pause'
import { watchThread } from './threadWork'

export interface Motion {
  /** Milliseconds from one frame to the next, half of them less. */
  frame: number
  /** The slowest frames but one in twenty. */
  slowFrame: number
  /** Milliseconds that the page's own thread worked for a frame. */
  frameWork: number
}

/** Of the finger, in pixels for each millisecond. */
const speed = 0.7

/** Lets a finger pan and two fingers zoom, the same way on every page. */
export async function moveMap(page: Page): Promise<Motion> {
  const worked = await watchThread(page)
  const browser = await page.context().newCDPSession(page)
  const middle = { x: 187, y: 300 }
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    browser.send('Input.dispatchTouchEvent', { type, touchPoints })
  // The browser's own scrolling gesture would turn the wheel of a mouse.
  const pan = async (right: number, down: number) => {
    const duration = Math.hypot(right, down) / speed
    const start = performance.now()
    await touch('touchStart', middle)
    for (let way = 0; way < 1; ) {
      await pause(8)
      way = Math.min(1, (performance.now() - start) / duration)
      await touch('touchMove', { x: middle.x + way * right, y: middle.y + way * down })
    }
    await touch('touchEnd')
    // The map glides on.
    await pause(500)
  }
  const pinch = (scaleFactor: number) =>
    browser.send('Input.synthesizePinchGesture', { ...middle, scaleFactor, relativeSpeed: 500 })

  await page.evaluate(recordFrames)
  const before = await worked()
  await pan(-150, 150)
  await pinch(0.4)
  await pan(150, 250)
  await pinch(2.5)
  await pan(50, -250)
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
