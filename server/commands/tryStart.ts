/** An update asks the new version by this whether it can start with the operator's settings and logins. */
import '../settingsFile'
import { buildApp } from '../app'
import { endWithReason } from '../SetupError'
import { readSettings } from '../settings'

try {
  const { dataFolder, ...settings } = readSettings(process.env)
  const { app } = await buildApp(settings)
  await app.close()
  // Logins may have opened something that goes on.
  process.exit()
} catch (error) {
  endWithReason(error)
}
