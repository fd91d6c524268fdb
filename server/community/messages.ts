import type { Database } from '../database'

interface NewMessage {
  userId: number
  title: string
  content: string
  /** The ticket to which it leads. */
  ticketId?: number
  /** Milliseconds; now, unless it says otherwise. */
  createdAt?: number
}

export interface Message extends NewMessage {
  id: number
  createdAt: number
  isRead: boolean
}

const tables = `
  CREATE TABLE messages (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER NOT NULL, title TEXT NOT NULL, content TEXT NOT NULL,
    ticket_id INTEGER, created_at INTEGER NOT NULL, is_read INTEGER NOT NULL DEFAULT 0,
    is_delivered INTEGER NOT NULL DEFAULT 0);
  CREATE INDEX messages_of_user ON messages (user_id, created_at);
  CREATE INDEX unread_messages ON messages (user_id) WHERE is_read = 0;
  CREATE INDEX undelivered_messages ON messages (user_id) WHERE is_delivered = 0;
`

const columns = `
  id, user_id AS userId, title, content, ticket_id AS ticketId, created_at AS createdAt, is_read AS isRead`

/** What the maker tells each user. */
export class Messages {
  private readonly listeners = new Set<(userId: number) => void>()

  constructor(
    private readonly database: Database,
    private readonly now: () => number,
  ) {
    database.tables('messages', [tables])
  }

  add({ userId, title, content, ticketId, createdAt = this.now() }: NewMessage) {
    this.database.run(
      'INSERT INTO messages (user_id, title, content, ticket_id, created_at) VALUES (?, ?, ?, ?, ?)',
      ...[userId, title, content, ticketId, createdAt],
    )
    for (const tell of this.listeners) tell(userId)
  }

  /** Tells whoever delivers them that this user has got a new one. */
  onNew(listener: (userId: number) => void) {
    this.listeners.add(listener)
  }

  /** Newest first; pages count from 1. */
  page(userId: number, page: number, size: number): Message[] {
    const condition = 'user_id = ? ORDER BY created_at DESC, id DESC LIMIT ? OFFSET ?'
    return this.read(condition, userId, size, (page - 1) * size)
  }

  count(userId: number): { total: number; unread: number } {
    const sql =
      'SELECT count(*) AS total, COALESCE(sum(is_read = 0), 0) AS unread FROM messages WHERE user_id = ?'
    return this.database.get(sql, userId)!
  }

  /** One message, or all when none is named. */
  markRead(userId: number, id?: number) {
    const sql = 'UPDATE messages SET is_read = 1 WHERE user_id = ? AND is_read = 0 AND COALESCE(id = ?, 1)'
    this.database.run(sql, userId, id)
  }

  /** What has not reached any phone of this user yet, oldest first. Each is given once. */
  deliverWaiting(userId: number): Message[] {
    const waiting = this.read('user_id = ? AND is_delivered = 0 ORDER BY id', userId)
    if (waiting.length > 0) {
      const sql = 'UPDATE messages SET is_delivered = 1 WHERE user_id = ? AND is_delivered = 0'
      this.database.runIfPossible(sql, userId)
    }
    return waiting
  }

  private read(condition: string, ...values: number[]): Message[] {
    return this.database.all(`SELECT ${columns} FROM messages WHERE ${condition}`, ...values)
  }
}
