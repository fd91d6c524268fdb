/*
 * Carries out one command of an operator, given as words, and answers in text. The first word
 * chooses a function from a table, the second is mostly its subject, and surplus words are refused
 * before anything changes. The stores do the work, ClubRecords puts people and their words into
 * lines, and placeCommand takes over all that concerns places. What makes no sense ends in
 * `refuse`, which throws the usage text or a reason.
 */
import type { Database } from '../database'
import { removeReview } from '../reviews/removeReview'
import { SetupError } from '../SetupError'
import type { Stores } from '../stores'
import { ClubRecords } from './ClubRecords'
import { placeCommand } from './placeCommand'

const usage = `Say what to do:
  npm run club -- find WORD              people by name, phone or number; places by name; comments and reviews by their words
  npm run club -- find banned            or muted, or withheld for catches that an admin has taken from all others
  npm run club -- admin WHO [off]        may take catches from all others, and silence people
  npm run club -- staff WHO [off]        gets tickets and corrections as messages, and answers them
  npm run club -- signout WHO            on all phones: whoever holds one needs a new code
  npm run club -- rename WHO             has a usual name again, and no avatar
  npm run club -- mute WHO               may write no comments and reviews
  npm run club -- ban WHO                may publish no catches either
  npm run club -- pardon WHO             may write and publish again
  npm run club -- show catch NUMBER      that an admin has taken from all others
  npm run club -- delete member WHO      with all that is his, for good
  npm run club -- delete words WHO       all his comments and reviews
  npm run club -- delete comment NUMBER
  npm run club -- delete review NUMBER
  npm run club -- place NUMBER phone 0592-5550000    or name, address; of some also hours, fee, rule, claimed
  npm run club -- place NUMBER at LATITUDE,LONGITUDE
  npm run club -- place NUMBER closed [FROM TO]      for good, or on the days from 2027-03-01 to 2027-04-15
  npm run club -- place NUMBER no-fishing FROM TO    also of a lake: nobody is sent there on these days
  npm run club -- place NUMBER remove    a mistake or a duplicate, from the map and the search
  npm run club -- place NUMBER return    takes back that it was closed, removed or forbidden
  npm run club -- place add KIND LATITUDE,LONGITUDE NAME [ADDRESS]      a spot, ground, bridge, shop or market
WHO is a telephone number, or the number that "find" shows.`

/** Gives what has come of it, in words. */
export function runClubCommand(
  database: Database,
  stores: Stores,
  [command = '', ...told]: string[],
): string {
  const { users, places, anglers, tickets, catches, comments } = stores
  const records = new ClubRecords(database, stores)
  const [subject = '', more = ''] = told
  const isOff = more === 'off'
  // `show` and `delete` take a kind and a number. A second word for a role counts only when it is
  // exactly "off", so "admin 1 OFF" is refused instead of making him an admin.
  const words =
    ['show', 'delete'].includes(command) || (['admin', 'staff'].includes(command) && isOff) ? 2 : 1
  // In "139 0000 0001" the first word is the number of another member.
  const surplus = command === 'place' ? [] : told.slice(words)
  if (surplus.length > 0)
    refuse(`"${surplus.join(' ')}" is too much. Write a number without blanks, and a name in quotes.`)

  const person = (number: string) =>
    users.withNumber(number) ??
    refuse(`Nobody has the number ${number}. "npm run club -- find NAME" shows people with their numbers.`)

  /** Shows what he is then, and who he is. */
  function change(how: (userId: number) => void): string {
    // The person is looked up again after the change, so the line shows the new state and not the
    // old one.
    how(person(subject).id)
    return records.lineOf(person(subject))
  }

  // Reviews go one by one through removeReview, just as with `delete review`.
  function removeWords(userId: number) {
    comments.removeOf(userId)
    const sql = 'SELECT id FROM reviews WHERE user_id = ?'
    for (const { id } of database.all<{ id: number }>(sql, userId)) removeReview(stores, id)
  }

  const missing = () => refuse(`There is no ${subject} ${more}.`)
  // Each entry tells what would go, and how it goes. The first gives undefined where there is no
  // such thing.
  const deletions: Record<string, [what: () => string | undefined, how: () => unknown]> = {
    member: [() => records.lineOf(person(more)), () => users.remove(person(more).id)],
    words: [() => `all words of ${records.lineOf(person(more))}`, () => removeWords(person(more).id)],
    comment: [() => records.wordsOf('comment', more), () => comments.remove(Number(more))],
    review: [() => records.wordsOf('review', more), () => removeReview(stores, Number(more))],
  }

  function remove(): string {
    const [what, how] = deletions[subject] ?? refuse()
    // Read before the deletion, as nothing is left to describe afterwards. Where nothing is found,
    // this throws and `how` never runs.
    const line = what() ?? missing()
    how()
    return `Deleted: ${line}`
  }

  const commands: Record<string, () => unknown> = {
    // No match gives an empty text, which the words behind `||` replace.
    find: () => records.find(subject).join('\n') || 'Nothing is found.',
    admin: () => change(id => users.makeAdmin(id, !isOff)),
    staff: () => change(id => (isOff ? tickets.dismiss(id) : tickets.employ(id))),
    signout: () => change(id => users.signOut(id)),
    rename: () => change(id => users.resetNameAndAvatar(id)),
    mute: () => change(id => anglers.silence(id, 'muted')),
    ban: () => change(id => anglers.silence(id, 'banned')),
    pardon: () => change(id => anglers.endSilence(id)),
    show: () => (subject === 'catch' ? catches.show(Number(more)) || missing() : refuse()),
    delete: remove,
    // Undefined means that the words made no sense, and brings the usage text.
    place: () => placeCommand(places, told) ?? refuse(),
  }
  // Without a subject no command runs, not even `find`. Called without a reason, `refuse` shows
  // the usage text.
  const result = (subject ? (commands[command] ?? refuse) : refuse)()
  // Whatever a store gives back that is no text is not shown.
  return typeof result === 'string' ? result : 'Done.'
}

/**
 * As it never returns, it can stand behind `??` and `||` in place of a value, and what is left has
 * the right type.
 */
function refuse(reason = usage): never {
  throw new SetupError(reason)
}
