import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { findChromium } from '../../scripts/chromium'
import { pause } from '../../src/common/pause'
import { phoneOptions } from '../phones'
import { median } from './map'
import { openPhone } from './openPhone'
import { type TraceEvent, UserBrowser } from './UserBrowser'

/** Milliseconds after which a page has all that the app fetches ahead. */
const settled = 40_000
const idleTime = 30_000

interface Start {
  /** Milliseconds that the page's own thread worked until the first complete map, and within ten seconds in all. */
  untilMap: number
  inAll: number
}

/** Somebody who has an account and has opened the app before. */
async function becomeUser(folder: string, address: string) {
  const context = await chromium.launchPersistentContext(folder, {
    executablePath: findChromium(),
    ...phoneOptions(),
  })
  const phone = await openPhone(context, address)
  await phone.startSignedIn('13900000077')
  await phone.tapTab('地图')
  await phone.filesKept()
  await phone.page.waitForTimeout(5000)
  await context.close()
}

const workIn = (tasks: TraceEvent[]) => tasks.reduce((sum, { tdur = 0 }) => sum + tdur, 0) / 1000
const tasksOf = (events: TraceEvent[], { pid, tid }: TraceEvent) =>
  events.filter(each => each.name === 'ThreadControllerImpl::RunTask' && each.pid === pid && each.tid === tid)

async function start(browser: UserBrowser, address: string): Promise<Start> {
  let close = async () => {}
  const events = await browser.watch(async () => {
    close = await browser.open(address)
    await pause(10_000)
  })
  await close()
  const complete = events.find(({ name }) => name === 'map-complete')
  if (!complete) throw new Error(`No map came within ten seconds at ${address}`)
  const tasks = tasksOf(events, complete)
  return { untilMap: workIn(tasks.filter(({ ts }) => ts < complete.ts)), inAll: workIn(tasks) }
}

/** The page's own thread is that of its process which worked most. */
async function idleWork(browser: UserBrowser, address: string): Promise<number> {
  const close = await browser.open(address)
  await pause(settled)
  const events = await browser.watch(() => pause(idleTime))
  await close()
  const threads = events.filter(({ name, args }) => name === 'thread_name' && args?.name === 'CrRendererMain')
  return Math.max(...threads.map(thread => workIn(tasksOf(events, thread))))
}

/** Prints what the app asks of a user's phone at each start, and while nobody touches it. */
export async function dailyStarts(versions: Record<string, string>, bare: string, rounds: number) {
  const folder = mkdtempSync(join(tmpdir(), 'user-'))
  for (const address of Object.values(versions)) await becomeUser(folder, address)
  const pages = { ...versions, 'A bare map': bare }
  const browser = new UserBrowser(folder)
  const starts = Object.entries(pages).map(([name, address]) => ({ name, address, measured: [] as Start[] }))
  // The browser keeps compiled scripts from the third time on.
  for (let round = -3; round < rounds; round++) {
    for (const { address, measured } of starts) {
      const taken = await start(browser, address)
      if (round >= 0) measured.push(taken)
    }
  }
  for (const { name, measured } of starts) {
    const of = (figure: keyof Start) => Math.round(median(measured.map(each => each[figure])))
    console.log(`${name}: ${of('untilMap')} ms of work until the first map, ${of('inAll')} ms in ten seconds`)
  }
  for (const { name, address } of starts)
    console.log(`${name}: ${Math.round(await idleWork(browser, address))} ms of work in 30 idle seconds`)
  await browser.close()
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
}
