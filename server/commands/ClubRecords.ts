/*
 * Answers an operator's search with lines of text. Three words ask for a fixed list, anything else
 * is looked for among members, places, comments and reviews, in this order. Members and places
 * come from the stores, comments and reviews by SQL of its own, and the small helpers below put
 * names and deciding admins into the lines.
 */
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

/** As backups name them, too. */
export type KnownMember = Pick<Member, 'id' | 'nickName' | 'phone'>
/**
 * An empty phone is filtered out, so the line then ends with the name and has no trailing space.
 */
export const lineOfMember = ({ id, nickName, phone = '' }: KnownMember) =>
  ['member', id, quoted(nickName), phone].filter(Boolean).join(' ')

/** What the operator can look up, a line each. */
export class ClubRecords {
  constructor(
    private readonly database: Database,
    private readonly stores: Stores,
  ) {}

  /**
   * The three words are tested first, so a member who is called "muted" is not found by that name,
   * only by another part of it or his number.
   */
  find(word: string): string[] {
    if (word === 'banned' || word === 'muted') return this.silenced(word)
    if (word === 'withheld') return this.withheld()
    return [
      ...this.people(word),
      ...this.places(word),
      ...this.said('comment', 'instr(content, ?)', word),
      ...this.said('review', 'instr(content, ?)', word),
    ]
  }

  /**
   * Roles that don't apply are falsy and fall out. For an admin whom admin 3, called Wu, has
   * banned, the line ends in: admin banned by admin 3 "Wu".
   */
  lineOf({ id, isAdmin, ...member }: Member): string {
    const { anglers, tickets } = this.stores
    const { word, adminId } = anglers.silencing(id) ?? {}
    const roles = [isAdmin && 'admin', tickets.isStaff(id) && 'staff', word && word + this.by(adminId)]
    return [lineOfMember({ id, ...member }), ...roles].filter(Boolean).join(' ')
  }

  /**
   * Whoever has this very number comes first, and is taken out of the matches by name so that he
   * isn't listed twice.
   */
  private people(word: string): string[] {
    const { users } = this.stores
    const numbered = users.withNumber(word)
    const others = users.withName(word, mostFound).filter(({ id }) => id !== numbered?.id)
    return [...(numbered ? [numbered] : []), ...others].map(member => this.lineOf(member))
  }

  /**
   * Lakes stand behind the places and are cut first: with 25 matching places, 20 of them are shown
   * and no lake.
   */
  private places(word: string): string[] {
    const isMeant = ({ name }: { name: string }) => name.includes(word)
    const { places } = this.stores
    const found = places.all().filter(isMeant).reverse()
    return [
      ...found.map(place => lineOfPlace(places, place)),
      ...lakes.filter(isMeant).map(lake => lineOfLake(places, lake)),
    ]
      .slice(0, mostFound)
      .map(plain)
  }

  /**
   * Goes through all members and, unlike the searches, has no upper limit.
   */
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

  /** One comment or review by its number. */
  wordsOf = (kind: 'comment' | 'review', id: string): string | undefined => this.said(kind, 'id = ?', id)[0]

  /**
   * Kind and condition become part of the SQL, so they must be fixed words of the code; only the
   * value is bound. `instr` takes % and _ literally, which LIKE would not.
   */
  private said(kind: 'comment' | 'review', condition: string, value: string): string[] {
    const sql = `SELECT id, user_id AS userId, content FROM ${kind}s WHERE user_id <> 0 AND ${condition} ORDER BY id DESC LIMIT ?`
    const found = this.database.all<{ id: number; userId: number; content: string }>(sql, value, mostFound)
    return found.map(
      ({ id, userId, content }) => `${kind} ${id} by ${this.nameOf(userId)}: ${plain(content)}`,
    )
  }

  /**
   * For an account that is not found this gives "" in quotes, so the line keeps its form.
   */
  private nameOf = (userId: number) => quoted(this.stores.users.find(userId)?.nickName)

  /**
   * Begins with its own space, so callers add it directly behind a word, and nothing is left over
   * without an admin.
   */
  private by = (adminId?: number) => (adminId ? ` by admin ${adminId} ${this.nameOf(adminId)}` : '')
}
