import type { User, Users } from '../account/users'
import type { Database } from '../database'
import { onRepeat, withDraftIds } from '../draftIds'
import type { Messages } from './messages'

/** A ticket waits for the staff, is being worked on, or is closed. */
const ticketStatus = { waiting: 0, inProgress: 1, closed: 2 }

/** Guests tell what is wrong with a place, too. */
export const nobody = 0

export interface NewTicket {
  /** The ticket that it replies to; missing for a new one. */
  parentId?: number
  userId: number
  /** Of what the app says of a place or a species: whoever sends it expects no answer. */
  isCorrection?: boolean
  content: string
  /** On the image host. */
  pictures?: string[]
  /** What the phone tells of itself, as it came. */
  systemInfo?: string
  /** Milliseconds; now, unless it says otherwise. */
  createdAt?: number
  /** Of the phone's own choice: the same for each time that it sends this. */
  draftId?: string
}

/** A ticket or a reply to one. */
export interface Ticket extends Required<Omit<NewTicket, 'parentId' | 'systemInfo' | 'draftId'>> {
  id: number
  parentId?: number
  status: number
}

const tables = `
  CREATE TABLE tickets (
    id INTEGER PRIMARY KEY AUTOINCREMENT, parent_id INTEGER REFERENCES tickets ON DELETE CASCADE,
    user_id INTEGER NOT NULL, is_correction INTEGER NOT NULL, content TEXT NOT NULL, pictures TEXT NOT NULL,
    system_info TEXT, status INTEGER NOT NULL DEFAULT 0, created_at INTEGER NOT NULL);
  ${withDraftIds('tickets')}
  CREATE INDEX replies_to_ticket ON tickets (parent_id, id);
  CREATE INDEX tickets_of_user ON tickets (user_id, id);
  CREATE TABLE support_staff (user_id INTEGER PRIMARY KEY);
`

const columns = `
  id, parent_id AS parentId, user_id AS userId, is_correction AS isCorrection, content, pictures, status, created_at AS createdAt`

const insert = `
  INSERT INTO tickets (parent_id, user_id, is_correction, content, pictures, system_info, created_at, draft_id)
    VALUES (?, ?, ?, ?, ?, ?, ?, ?) ${onRepeat(['content', 'pictures'])}
    WHERE content <> excluded.content OR pictures <> excluded.pictures RETURNING id`

/** Messages quote tickets: whoever may not open one any more keeps no message about it either. */
const removeSecrets = `
  DELETE FROM messages WHERE ticket_id IS NOT NULL AND user_id NOT IN (
    SELECT user_id FROM tickets WHERE id = ticket_id
    UNION ALL SELECT user_id FROM support_staff WHERE EXISTS (SELECT 1 FROM tickets WHERE id = ticket_id))`

type TicketRow = Omit<Ticket, 'pictures'> & { pictures: string }

const readTicket = ({ pictures, ...ticket }: TicketRow): Ticket => ({
  ...ticket,
  pictures: JSON.parse(pictures) as string[],
})

/** A message in place of words. */
const onlyPictures = '发来了图片'

/** What users ask the support staff, and what is answered. */
export class Tickets {
  constructor(
    private readonly database: Database,
    users: Users,
    private readonly messages: Messages,
    private readonly now: () => number,
  ) {
    database.tables('tickets', [tables])
    users.whenRemoved(id => {
      database.run('DELETE FROM tickets WHERE user_id = ?', id)
      database.run(removeSecrets)
    })
  }

  /** Whoever is new among the staff hears of all that still waits. */
  employ(userId: number) {
    this.database.run('INSERT OR IGNORE INTO support_staff VALUES (?)', userId)
    this.tellUnheard()
  }

  dismiss(userId: number) {
    this.database.run('DELETE FROM support_staff WHERE user_id = ?', userId)
    this.database.run(removeSecrets)
    this.tellUnheard()
  }

  private tellUnheard() {
    const sql = 'SELECT 1 FROM messages WHERE user_id = ? AND ticket_id = ?'
    for (const ticket of this.unanswered())
      this.tellStaff(ticket, userId => !this.database.has(sql, userId, ticket.id))
  }

  staff(): number[] {
    return this.database.all<{ id: number }>('SELECT user_id AS id FROM support_staff').map(({ id }) => id)
  }

  /** An administrator among the anglers is none of the staff. */
  isStaff = (userId: number): boolean =>
    this.database.has('SELECT 1 FROM support_staff WHERE user_id = ?', userId)

  /** A ticket itself, and only for its author and the staff. */
  find(id: number, reader: Pick<User, 'id'>): Ticket | undefined {
    const [ticket] = this.read('id = ? AND parent_id IS NULL', id)
    return ticket && (ticket.userId === reader.id || this.isStaff(reader.id)) ? ticket : undefined
  }

  repliesTo = (id: number): Ticket[] => this.read('parent_id = ? ORDER BY id', id)

  /**
   * What a user writes is told to the staff, and an answer of theirs to the ticket's author. When the phone sends again
   * just what is here already, nobody is told, and there is no id.
   */
  add({ createdAt = this.now(), pictures = [], ...written }: NewTicket): number | undefined {
    const { parentId, userId, isCorrection = false, content, systemInfo, draftId } = written
    const [ticket] = parentId === undefined ? [] : this.read('id = ?', parentId)
    // One of the staff may have a question, too.
    const isAsked = !ticket || ticket.userId === userId
    const about = [content, JSON.stringify(pictures), systemInfo]
    const values = [parentId, userId, isCorrection, ...about, createdAt, draftId]
    return this.database.transaction(() => {
      const added = this.database.get<{ id: number }>(insert, ...values)?.id
      if (added && ticket) this.replied(ticket, { isAsked, content, createdAt })
      if (added && isAsked) this.tellStaff({ id: added, parentId, userId, isCorrection, content, createdAt })
      return added
    })
  }

  private tellStaff(asked: Omit<Ticket, 'pictures' | 'status'>, isMeant = (_: number) => true) {
    const { id, parentId, isCorrection, content, createdAt } = asked
    const title = isCorrection ? '收到纠错' : parentId === undefined ? '收到新工单' : '工单有新留言'
    const message = { title, content: content || onlyPictures, ticketId: parentId ?? id, createdAt }
    for (const userId of this.staff())
      if (userId !== asked.userId && isMeant(userId)) this.messages.add({ userId, ...message })
  }

  close(id: number) {
    this.database.run('UPDATE tickets SET status = ? WHERE id = ?', ticketStatus.closed, id)
  }

  /** Those that wait for the staff, or in which their author has had the last word. */
  private unanswered(): Ticket[] {
    const lastWriter = `COALESCE(
      (SELECT user_id FROM tickets AS reply WHERE reply.parent_id = tickets.id ORDER BY reply.id DESC LIMIT 1), user_id)`
    const { waiting, inProgress } = ticketStatus
    return this.read(
      `parent_id IS NULL AND (status = ? OR status = ? AND ${lastWriter} = user_id)`,
      ...[waiting, inProgress],
    )
  }

  /** The staff takes a ticket up with its first answer; a user who goes on writing opens a closed one again. */
  private replied(
    { id, userId, status, isCorrection }: Ticket,
    { isAsked, content, createdAt }: Pick<Ticket, 'content' | 'createdAt'> & { isAsked: boolean },
  ) {
    const isReopened = isAsked && status === ticketStatus.closed
    const next = isReopened ? ticketStatus.waiting : isAsked ? status : ticketStatus.inProgress
    this.database.run('UPDATE tickets SET status = ? WHERE id = ?', next, id)
    if (isAsked || userId === nobody) return
    const title = isCorrection ? '纠错有新回复' : '工单有新回复'
    this.messages.add({ userId, title, content: content || onlyPictures, ticketId: id, createdAt })
  }

  private read(condition: string, ...values: number[]): Ticket[] {
    const sql = `SELECT ${columns} FROM tickets WHERE ${condition}`
    return this.database.all<TicketRow>(sql, ...values).map(readTicket)
  }
}
