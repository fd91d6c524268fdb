/**
 * Measures what the app adds to a bare page with the same map engine and tiles. The clock also counts what other
 * programs on the machine take, the work of the page's own thread does not. Takes a few minutes.
 */
import { Phone } from '../phone'
import { compareMaps, median } from './map'
import { bareAddress, openMap } from './opening'
import { tideCurve } from './tideCurve'
import { openWorld } from './world'

const { address, context, close } = await openWorld()
try {
  const phone = new Phone(await context.newPage(), context, address)
  await phone.startAnew()
  await phone.tapTab('鱼情')
  await phone.signIn()
  await phone.tapTab('地图')
  await phone.page.close()

  // Both have been open before, as for somebody who uses the app every day.
  const pages = { app: address, bare: await bareAddress(context, address) }
  await openMap(context, pages.bare)
  await compareMaps(context, pages, { places: 5000, waters: 500, rounds: 7 })
  await compareMaps(context, pages, { places: 500, waters: 500, rounds: 3 })
  await compareMaps(context, pages, { places: 50_000, waters: 500, rounds: 3 })
  await context.unrouteAll()

  const moves = await tideCurve(context, address)
  console.log(
    `Finger on the tide curve: ${median(moves).toFixed(1)} ms of work for a move, ${Math.max(...moves).toFixed(1)} ms at most`,
  )
} finally {
  await close()
}
