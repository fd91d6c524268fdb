/**
 * Measures what the app adds to a bare page with the same map engine and tiles. The clock also counts what other
 * programs on the machine take, the work of the page's own thread does not. Takes a quarter of an hour, and the starts
 * come first. `BEFORE=http://localhost:8081` measures them beside those of another version that runs there.
 */
import { Phone } from '../phone'
import { catchBook } from './catchBook'
import { dailyStarts } from './dailyStart'
import { findingMarkers } from './findingMarkers'
import { crowd } from './manyPlaces'
import { compareMaps, median } from './map'
import { newcomers } from './newcomer'
import { bareAddress, openMap } from './opening'
import { keepMarkers, tapMarker } from './ownMarkers'
import { recordWalks } from './recording'
import { recordChanges } from './records'
import { tideCurve } from './tideCurve'
import { openWorld } from './world'

const { address, context, answers, close } = await openWorld()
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
  const versions = {
    'The app': address,
    ...(process.env.BEFORE && { 'The version before': process.env.BEFORE }),
  }
  await newcomers(context.browser()!, versions, 7)
  await dailyStarts(versions, pages.bare, 7)
  await recordWalks(context.browser()!, versions)

  const measure = async (places: number, rounds: number) => {
    answers.instead = crowd(places, 500)
    await compareMaps(context, pages, { title: `${places} places and 500 waters`, rounds })
  }
  await measure(5000, 7)
  await measure(500, 3)
  await measure(50_000, 3)
  answers.instead = {}

  await keepMarkers(context, address, 10_000)
  await compareMaps(context, pages, { title: '10000 own markers', rounds: 3 })
  await tapMarker(context, address)
  await findingMarkers(context, address)

  const moves = await tideCurve(context, address)
  console.log(
    `Finger on the tide curve: ${median(moves).toFixed(1)} ms of work for a move, ${Math.max(...moves).toFixed(1)} ms at most`,
  )
  await recordChanges(context, address)
  await catchBook()
} finally {
  await close()
}
