import { dayMs } from '../src/base/chinaTime'
import type { Database } from './database'

const table = 'CREATE TABLE lived_days (day INTEGER NOT NULL, lived INTEGER NOT NULL)'

/** Days without a start after which the clock is more likely wrong. */
const longestPause = 60

/**
 * A clock, in milliseconds, for what ends after months, such as logins. It goes on by one day for each on which the
 * server is used, however far the machine's own clock jumps: a year ahead would else end them all.
 */
export function livedTime(database: Database, now: () => number): () => number {
  const today = () => Math.floor(now() / dayMs)
  const begin = () => void database.run('INSERT INTO lived_days VALUES (?, ?)', today(), today())
  database.tables('lived time', [table, begin])
  const last = database.get<{ day: number; lived: number }>('SELECT day, lived FROM lived_days')!
  tellOfLeap(today() - last.day)
  return () => {
    if (last.day !== today()) {
      last.day = today()
      last.lived++
      database.runIfPossible('UPDATE lived_days SET day = ?, lived = ?', last.day, last.lived)
    }
    return last.lived * dayMs + (now() % dayMs)
  }
}

function tellOfLeap(days: number) {
  if (days >= 0 && days <= longestPause) return
  const leap = days > 0 ? `${days} days after` : `${-days} days before`
  console.warn(`By this machine's clock it is ${leap} the server was last used. Set it, if that is wrong.`)
}
