import type { Database } from '../database'
import { removeReview } from '../reviews/removeReview'
import { SetupError } from '../SetupError'
import type { Stores } from '../stores'

const usage = `Say what to do:
  npm run club -- find WORD              people by name, phone or number; comments and reviews by their words
  npm run club -- admin WHO [off]        may take catches from all others, and silence people
  npm run club -- staff WHO [off]        gets tickets and corrections as messages, and answers them
  npm run club -- pardon WHO             may write and publish again
  npm run club -- delete member WHO      with all that is his, for good
  npm run club -- delete comment NUMBER
  npm run club -- delete review NUMBER
WHO is a phone, a number or a whole name.`

/** So many of each kind are found, the newest first. */
const mostFound = 20

/** Gives what has come of it, in words. */
export function runClubCommand(
  database: Database,
  stores: Stores,
  [command = '', ...told]: string[],
): string {
  const { users, anglers, tickets, comments } = stores
  const [subject = '', more = ''] = told
  const isOff = more === 'off'

  function person(called: string) {
    const [found, another] = users.search(called, mostFound).filter(({ isMeant }) => isMeant)
    if (found && !another) return found
    return refuse(`${found ? 'Several people are' : 'Nobody is'} called "${called}".`)
  }

  const people = () =>
    users.search(subject, mostFound).map(({ id, nickName, phone = '', isAdmin }) => {
      const roles = [isAdmin && 'admin', tickets.isStaff(id) && 'staff', anglers.silenceOf(id)]
      return ['member', id, nickName, phone, ...roles.filter(Boolean)].join(' ')
    })

  const words = (kind: 'comment' | 'review') =>
    database
      .all<{ id: number; userId: number; content: string }>(
        `SELECT id, user_id AS userId, content FROM ${kind}s WHERE instr(content, ?) ORDER BY id DESC LIMIT ?`,
        ...[subject, mostFound],
      )
      .map(({ id, userId, content }) => `${kind} ${id} by ${users.find(userId)?.nickName}: ${content}`)

  const missing = () => refuse(`There is no ${subject} ${more}.`)
  const remove: Record<string, () => unknown> = {
    member: () => users.remove(person(more).id),
    comment: () => comments.remove(Number(more)) || missing(),
    review: () => removeReview(stores, Number(more)) || missing(),
  }

  const commands: Record<string, () => unknown> = {
    find: () => [...people(), ...words('comment'), ...words('review')].join('\n') || 'Nothing is found.',
    admin: () => users.makeAdmin(person(subject).id, !isOff),
    staff: () => (isOff ? tickets.dismiss(person(subject).id) : tickets.employ(person(subject).id)),
    pardon: () => anglers.endSilence(person(subject).id),
    delete: () => (remove[subject] ?? refuse)(),
  }
  const result = (subject ? (commands[command] ?? refuse) : refuse)()
  return typeof result === 'string' ? result : 'Done.'
}

function refuse(reason = usage): never {
  throw new SetupError(reason)
}
