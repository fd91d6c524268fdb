import type { Member } from '../account/users'
import type { Silence } from '../catches/anglers'
import type { Database } from '../database'
import type { Stores } from '../stores'
import { lakes } from '../world/geography/waters'
import { lineOfLake, lineOfPlace } from './placeCommand'

/** So many of each kind are found, the newest first. */
const mostFound = 20

/** In one line, and without what could lead a terminal astray. */
const plain = (text: string) => text.replace(/\p{Cc}+/gu, ' ')

/** Anybody may call himself like a telephone number, or "admin". */
const quoted = (name = '') => JSON.stringify(plain(name))

/** What the operator can look up, a line each. */
export class ClubRecords {
  constructor(
    private readonly database: Database,
    private readonly stores: Stores,
  ) {}

  find(word: string): string[] {
    if (word === 'banned' || word === 'muted') return this.silenced(word)
    if (word === 'withheld') return this.withheld()
    return [
      ...this.people(word),
      ...this.places(word),
      ...this.words('comment', word),
      ...this.words('review', word),
    ]
  }

  lineOf({ id, nickName, phone = '', isAdmin }: Member): string {
    const { anglers, tickets } = this.stores
    const { word, adminId } = anglers.silencing(id) ?? {}
    const roles = [isAdmin && 'admin', tickets.isStaff(id) && 'staff', word && word + this.by(adminId)]
    return ['member', id, quoted(nickName), phone, ...roles].filter(Boolean).join(' ')
  }

  private people(word: string): string[] {
    const { users } = this.stores
    const numbered = users.withNumber(word)
    const others = users.withName(word, mostFound).filter(({ id }) => id !== numbered?.id)
    return [...(numbered ? [numbered] : []), ...others].map(member => this.lineOf(member))
  }

  private places(word: string): string[] {
    const isMeant = ({ name }: { name: string }) => name.includes(word)
    const found = this.stores.places.all().filter(isMeant).reverse()
    return [...found.map(lineOfPlace), ...lakes.filter(isMeant).map(lineOfLake)]
      .slice(0, mostFound)
      .map(plain)
  }

  private silenced(word: Silence): string[] {
    const { users, anglers } = this.stores
    const all = users.members().filter(({ id }) => anglers.silenceOf(id) === word)
    return all.map(member => this.lineOf(member))
  }

  private withheld(): string[] {
    const found = this.stores.catches.withheld(mostFound)
    return found.map(
      ({ id, userId, reason, adminId }) =>
        `catch ${id} of ${this.nameOf(userId)} withheld${this.by(adminId)}: ${reason}`,
    )
  }

  private words(kind: 'comment' | 'review', part: string): string[] {
    const sql = `SELECT id, user_id AS userId, content FROM ${kind}s WHERE instr(content, ?) ORDER BY id DESC LIMIT ?`
    const found = this.database.all<{ id: number; userId: number; content: string }>(sql, part, mostFound)
    return found.map(
      ({ id, userId, content }) => `${kind} ${id} by ${this.nameOf(userId)}: ${plain(content)}`,
    )
  }

  private nameOf = (userId: number) => quoted(this.stores.users.find(userId)?.nickName)

  private by = (adminId?: number) => (adminId ? ` by admin ${adminId} ${this.nameOf(adminId)}` : '')
}
