import { Database, replacedFiles } from '../database'
import { type KnownMember, lineOfMember } from './ClubRecords'

const deletedSince = `
  SELECT id, nick_name AS nickName, phone FROM main.users JOIN replaced.gone_things USING (id, created_at)
    WHERE kind = 'users'`

/** The accounts of a backup that the next start deletes again, and the files that say so. */
export function goingAgain(dataFolder: string) {
  const database = new Database(dataFolder, { asItIs: true })
  const members = new Set<string>()
  const files = replacedFiles(dataFolder).filter(file => {
    try {
      let found: KnownMember[] = []
      database.besides('replaced', file, () => {
        if (!database.isCopy('replaced')) found = database.all(deletedSince)
      })
      for (const member of found) members.add(lineOfMember(member))
      return found.length > 0
    } catch {
      // Nor can the server read it.
      return false
    }
  })
  database.close()
  return { members: [...members], files }
}
