/*
 * Runs the app once, builds the bare page from the tiles of the app's first picture, opens that
 * once too, and only then has `dailyStarts` compare the addresses.
 */
import { Phone } from '../phone'
import { dailyStarts } from './dailyStart'
import { bareAddress, openMap } from './opening'
import { openWorld } from './world'
const { address, context, close } = await openWorld()
try {
  const phone = new Phone(await context.newPage(), context, address)
  await phone.startAnew()
  await phone.page.close()
  const bare = await bareAddress(context, address)
  await openMap(context, bare)
  await dailyStarts({ 'The app': address, 'The version before': 'http://localhost:8199' }, bare, 7)
} finally { await close() }
process.exit()
