/*
 * Maps each command word to a function that takes the text behind it, carries it out and returns a
 * sentence for the operator. Those about a member look him up first and throw a SetupError if
 * there is none, so nothing is written for a wrong number.
 */
import type { Database } from '../database'
import { SetupError } from '../SetupError'
import type { Stores } from '../stores'

interface Found {
  id: number
  text: string
}

/** Each gives what it has done, in words. */
export function deedsOf(database: Database, { users, tickets }: Stores) {
  function member(text: string) {
    const found = users.find(Number(text)) ?? endWith(`There is no member ${text}.`)
    return { ...found, name: `${found.nickName} (${found.id})` }
  }
  // A table name can't be bound as a value, so the type admits just these two. No changed row
  // means that the number didn't exist.
  const remove = (table: 'comments' | 'reviews', text: string) => {
    const { changes } = database.run(`DELETE FROM ${table} WHERE id = ?`, Number(text))
    return changes > 0 ? 'It is gone.' : endWith(`There is none with the number ${text}.`)
  }
  // The SQL passed in must end with the expression to compare, as LIKE is put right behind it.
  const find = (sql: string, part: string) =>
    database.all<Found>(`${sql} LIKE ? ORDER BY id DESC LIMIT 20`, part)

  return {
    find(text: string) {
      const part = `%${text}%`
      // A joined text with NULL in it is NULL and matches nothing, so IFNULL keeps members without
      // a phone in the search.
      const kinds = {
        member: find(
          `SELECT id, nick_name || ' ' || IFNULL(phone, '') AS text FROM users
            WHERE nick_name || ' ' || IFNULL(phone, '')`,
          part,
        ),
        comment: find('SELECT id, content AS text FROM comments WHERE content', part),
        review: find('SELECT id, content AS text FROM reviews WHERE content', part),
      }
      const lines = Object.entries(kinds).flatMap(([kind, found]) =>
        found.map(({ id, text }) => `${kind} ${id}: ${text}`),
      )
      return lines.join('\n') || 'Nothing has these words.'
    },
    admin(text: string) {
      const { id, name } = member(text)
      database.run('UPDATE users SET admin = 1 WHERE id = ?', id)
      return `${name} may delete catches of others and silence people.`
    },
    staff(text: string) {
      const { id, name } = member(text)
      tickets.employ(id)
      return `${name} gets all tickets and corrections from now on.`
    },
    // Takes back both `admin` and `staff`, but lifts no silence. Inside, `member(text)` still
    // means the helper above, since a method's name is no variable.
    member(text: string) {
      const { id, name } = member(text)
      database.run('UPDATE users SET admin = 0 WHERE id = ?', id)
      database.run('DELETE FROM support_staff WHERE user_id = ?', id)
      return `${name} is a member like all others.`
    },
    free(text: string) {
      const { id, name } = member(text)
      database.run('DELETE FROM silenced_anglers WHERE user_id = ?', id)
      return `${name} may write and publish again.`
    },
    'delete-member': (text: string) => {
      // The name is read before the account goes, as the answer needs it.
      const { id, name } = member(text)
      users.remove(id)
      return `${name} is gone, with all that he had left.`
    },
    'delete-comment': (text: string) => remove('comments', text),
    'delete-review': (text: string) => remove('reviews', text),
  }
}

/**
 * The return type `never` lets it stand behind `??` or in a condition without widening the type of
 * the result.
 */
function endWith(reason: string): never {
  throw new SetupError(reason)
}
