import type { BrowserContext } from 'playwright-core'
import { type Motion, moveMap } from './frames'
import { type Opening, openMap } from './opening'

type Measured = Opening & Motion

export const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/** Until nothing more has come for a while. One answer never ends: that of the messages from outside. */
async function networkRests() {
  const count = () => performance.getEntriesByType('resource').length
  for (let before = -1; before !== count(); ) {
    before = count()
    await new Promise(done => setTimeout(done, 700))
  }
}

/** Opens and moves both pages in turn, so that both meet the same machine. */
async function compare(context: BrowserContext, pages: Record<'app' | 'bare', string>, rounds: number) {
  const measured: Record<'app' | 'bare', Measured[]> = { app: [], bare: [] }
  for (let round = 0; round < rounds; round++) {
    for (const name of ['bare', 'app'] as const) {
      let motion: Motion | undefined
      const opening = await openMap(context, pages[name], async page => {
        // The places have come, and the scripts that the app fetches ahead.
        await page.evaluate(networkRests)
        await page.waitForTimeout(1000)
        motion = await moveMap(page)
      })
      measured[name].push({ ...opening, ...motion! })
    }
  }
  return (name: 'app' | 'bare', figure: keyof Measured) => median(measured[name].map(each => each[figure]))
}

const whole = (value: number) => Math.round(value).toLocaleString('en')

/** Prints how the app's map does beside the bare page. */
export async function compareMaps(
  context: BrowserContext,
  pages: Record<'app' | 'bare', string>,
  { title, rounds }: { title: string; rounds: number },
) {
  const of = await compare(context, pages, rounds)
  const line = (what: string, figure: keyof Measured, end: (app: number, bare: number) => string) => {
    const [app, bare] = [of('app', figure), of('bare', figure)]
    const digits = bare < 100 ? 1 : 0
    console.log(
      `  ${what}: ${app.toFixed(digits)} ms, bare page ${bare.toFixed(digits)} ms: ${end(app, bare)}`,
    )
  }
  const behind = (app: number, bare: number) => `${whole(app - bare)} ms behind`
  const times = (app: number, bare: number) => `${(app / bare).toFixed(2)} times`
  console.log(`${title}, middle of ${rounds} rounds`)
  line('first complete map', 'time', behind)
  line('a frame while panning and zooming', 'frame', times)
  line('one frame in twenty', 'slowFrame', times)
  line('work of the page for a frame', 'frameWork', times)
}
