import { bareAddress, timeToMap } from './opening'
import { tideCurve } from './tideCurve'
import { openWorld } from './world'

/** The map is measured against a bare page in the same browser, in turn, so that both meet the same machine. */
const rounds = 7

const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

const { address, context, close } = await openWorld()
try {
  const first = await context.newPage()
  await first.goto(address)
  await first.getByText('同意并继续').last().click()
  await first.getByRole('navigation').waitFor()
  await first.close()

  const bare = await bareAddress(context, address)
  await timeToMap(context, bare)
  const times: { app: number[]; bare: number[] } = { app: [], bare: [] }
  for (let round = 0; round < rounds; round++) {
    times.app.push(await timeToMap(context, address))
    times.bare.push(await timeToMap(context, bare))
  }
  const [app, reference] = [median(times.app), median(times.bare)]
  console.log(times)
  console.log(`First complete map: app ${app} ms, bare ${reference} ms, ${app - reference} ms behind`)

  const moves = await tideCurve(context, address)
  console.log(
    `Finger on the tide curve: ${median(moves).toFixed(1)} ms of work for a move, ${Math.max(...moves).toFixed(1)} ms at most`,
  )
} finally {
  await close()
}
