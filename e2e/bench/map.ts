import type { BrowserContext } from 'playwright-core'
import { type Motion, moveMap } from './frames'
import { crowd } from './manyPlaces'
import { type Opening, openMap } from './opening'

type Measured = Opening & Motion

export const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/** Opens and moves both pages in turn, so that both meet the same machine. */
async function compare(context: BrowserContext, pages: Record<'app' | 'bare', string>, rounds: number) {
  const measured: Record<'app' | 'bare', Measured[]> = { app: [], bare: [] }
  for (let round = 0; round < rounds; round++) {
    for (const name of ['bare', 'app'] as const) {
      let motion: Motion | undefined
      const opening = await openMap(context, pages[name], async page => {
        motion = await moveMap(page)
      })
      measured[name].push({ ...opening, ...motion! })
    }
  }
  return (name: 'app' | 'bare', figure: keyof Measured) => median(measured[name].map(each => each[figure]))
}

const whole = (value: number) => Math.round(value).toLocaleString('en')

/** Prints how the app's map with so many places and waters does beside the bare page. */
export async function compareMaps(
  context: BrowserContext,
  pages: Record<'app' | 'bare', string>,
  { places, waters, rounds }: { places: number; waters: number; rounds: number },
) {
  await crowd(context, places, waters)
  const of = await compare(context, pages, rounds)
  const line = (title: string, figure: keyof Measured, end: (app: number, bare: number) => string) => {
    const [app, bare] = [of('app', figure), of('bare', figure)]
    const digits = bare < 100 ? 1 : 0
    console.log(
      `  ${title}: ${app.toFixed(digits)} ms, bare page ${bare.toFixed(digits)} ms: ${end(app, bare)}`,
    )
  }
  const behind = (app: number, bare: number) => `${whole(app - bare)} ms behind`
  const times = (app: number, bare: number) => `${(app / bare).toFixed(2)} times`
  console.log(`${whole(places)} places and ${whole(waters)} waters, middle of ${rounds} rounds`)
  line('first complete map', 'time', behind)
  line('work of the page until then', 'work', behind)
  line('a frame while panning and zooming', 'frame', times)
  line('one frame in twenty', 'slowFrame', times)
  line('work of the page for a frame', 'frameWork', times)
}
