/** `npm run restore -- FILE` */
import '../settingsFile'
import { resolve } from 'node:path'
import { endWithReason, SetupError } from '../SetupError'
import { readSettings } from '../settings'
import { putBack, tellReplaced } from './putBack'

try {
  const [, , name] = process.argv
  if (!name) throw new SetupError('Say which backup shall be put back: npm run restore -- FILE')
  const { dataFolder } = readSettings(process.env)
  // npm runs this in the project's folder, wherever it was called.
  const { members, replaced } = putBack(resolve(process.env.INIT_CWD ?? '.', name), dataFolder)
  console.log(`${members} members are back. Start the server again.`)
  tellReplaced(replaced)
} catch (error) {
  endWithReason(error)
}
