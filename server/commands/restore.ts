/** `npm run restore -- FILE` */
import '../settingsFile'
import { resolve } from 'node:path'
import { endWithReason, SetupError } from '../SetupError'
import { readSettings } from '../settings'
import { checkBackup } from './checkBackup'
import { goingAgain } from './goingAgain'
import { putBack } from './putBack'

/**
 * The check comes before putBack, so a backup that fails it leaves the data folder untouched.
 */
async function restore([name, word]: string[]) {
  // The second word may only be "damaged". Anything else, such as the rest of a file name with a
  // blank in it, is refused.
  if (!name || (word && word !== 'damaged'))
    throw new SetupError('Say which backup shall be put back: npm run restore -- FILE')
  const { dataFolder } = readSettings(process.env)
  // npm runs this in the project's folder, wherever it was called.
  const file = resolve(process.env.INIT_CWD ?? '.', name)
  const count = await checkBackup(file, word === 'damaged')
  const replaced = putBack(file, dataFolder)
  console.log(`${count} members are back. Start the server again.`)
  // Nothing was replaced where the folder held no database yet.
  if (replaced)
    console.log(
      `What was there before lies in ${replaced}. Delete it only after that start, which takes the later photos from it.`,
    )
  // Asked only after putBack, when the backup already lies in the data folder.
  const { members, files } = goingAgain(dataFolder)
  if (members.length > 0)
    console.log(
      `That start deletes these again, as they were deleted after the backup:\n${members.join('\n')}\nTo keep them, first move away ${files.join(' and ')}`,
    )
}

await restore(process.argv.slice(2)).catch(endWithReason)
