import type { User, Users } from '../account/users'
import type { Database } from '../database'
import { onRepeat, withDraftIds } from '../draftIds'

export interface Comment {
  id: number
  /** The comment that it answers; missing when it speaks of the catch. */
  parentId?: number
  /** 0 where the words are gone, and only hold the place for answers to them. */
  userId: number
  /** Whom an answer speaks to. */
  remindUserId?: number
  content: string
  /** Milliseconds. */
  createdAt: number
  praiseCount: number
  isPraised: boolean
}

export interface NewComment {
  catchId: number
  parentId?: number
  userId: number
  remindUserId?: number
  content: string
  createdAt?: number
  /** Of the phone's own choice: the same for each time that it sends this comment. */
  draftId?: string
}

/** Praises and comments go with their catch, and each catch knows how many it has. */
const tables = `
  CREATE TABLE catch_praises (
    catch_id INTEGER NOT NULL REFERENCES catches ON DELETE CASCADE, user_id INTEGER NOT NULL,
    PRIMARY KEY (catch_id, user_id)) WITHOUT ROWID;
  CREATE INDEX catch_praises_of_user ON catch_praises (user_id);
  CREATE TRIGGER catch_praised AFTER INSERT ON catch_praises BEGIN
    UPDATE catches SET praise_num = praise_num + 1 WHERE id = NEW.catch_id;
  END;
  CREATE TRIGGER catch_praise_gone AFTER DELETE ON catch_praises BEGIN
    UPDATE catches SET praise_num = praise_num - 1 WHERE id = OLD.catch_id;
  END;

  CREATE TABLE comments (
    id INTEGER PRIMARY KEY AUTOINCREMENT, catch_id INTEGER NOT NULL REFERENCES catches ON DELETE CASCADE,
    parent_id INTEGER REFERENCES comments ON DELETE CASCADE, user_id INTEGER NOT NULL, remind_user_id INTEGER,
    content TEXT NOT NULL, created_at INTEGER NOT NULL);
  ${withDraftIds('comments')}
  CREATE INDEX comments_of_catch ON comments (catch_id, parent_id, created_at);
  CREATE INDEX comments_answering ON comments (parent_id, created_at);
  CREATE INDEX comments_of_user ON comments (user_id);
  CREATE TRIGGER catch_commented AFTER INSERT ON comments BEGIN
    UPDATE catches SET comment_num = comment_num + 1 WHERE id = NEW.catch_id;
  END;
  -- One that is emptied for its answers' sake counts no more.
  CREATE TRIGGER catch_comment_gone AFTER DELETE ON comments WHEN OLD.user_id <> 0 BEGIN
    UPDATE catches SET comment_num = comment_num - 1 WHERE id = OLD.catch_id;
  END;
  CREATE TRIGGER catch_comment_emptied AFTER UPDATE OF user_id ON comments WHEN OLD.user_id <> 0 AND NEW.user_id = 0 BEGIN
    UPDATE catches SET comment_num = comment_num - 1 WHERE id = OLD.catch_id;
  END;

  CREATE TABLE comment_praises (
    comment_id INTEGER NOT NULL REFERENCES comments ON DELETE CASCADE, user_id INTEGER NOT NULL,
    PRIMARY KEY (comment_id, user_id)) WITHOUT ROWID;
  CREATE INDEX comment_praises_of_user ON comment_praises (user_id);
`

const insert = `
  INSERT INTO comments (catch_id, parent_id, user_id, remind_user_id, content, created_at, draft_id)
    VALUES (?, ?, ?, ?, ?, ?, ?) ${onRepeat(['remind_user_id', 'content'])} RETURNING id`

const empty = `
  UPDATE comments SET user_id = 0, content = '', remind_user_id = NULL, draft_id = NULL WHERE user_id <> 0 AND`

const removeUnanswered = `
  DELETE FROM comments WHERE user_id = 0 AND NOT EXISTS
    (SELECT 1 FROM comments AS answer WHERE answer.parent_id = comments.id AND answer.user_id <> 0)`

/** What the angler himself has said last to a comment on his catch. */
const lastOfAuthor = `
  SELECT max(own.id) FROM comments AS own JOIN catches ON catches.id = own.catch_id AND catches.user_id = own.user_id
    WHERE own.parent_id = ?`

const columns = `
  id, parent_id AS parentId, user_id AS userId, remind_user_id AS remindUserId, content, created_at AS createdAt,
  (SELECT count(*) FROM comment_praises WHERE comment_id = comments.id) AS praiseCount,
  EXISTS (SELECT 1 FROM comment_praises WHERE comment_id = comments.id AND user_id = ?) AS isPraised`

/** What people say and think of each other's catches. */
export class Comments {
  constructor(
    private readonly database: Database,
    users: Users,
    private readonly now: () => number,
  ) {
    database.tables('comments', [tables])
    users.whenRemoved(id => this.removeOf(id))
  }

  add({ createdAt = this.now(), ...comment }: NewComment): number {
    const { catchId, parentId, userId, remindUserId, content, draftId } = comment
    const row = [catchId, parentId, userId, remindUserId, content, createdAt, draftId]
    return this.database.get<{ id: number }>(insert, ...row)!.id
  }

  /** The comment itself, or the one that it answers; nothing when it doesn't belong to this catch. */
  topmost(catchId: number, id = 0): number | undefined {
    const sql = 'SELECT COALESCE(parent_id, id) AS id FROM comments WHERE id = ? AND catch_id = ?'
    return this.database.get<{ id: number }>(sql, id, catchId)?.id
  }

  /** Without the answers to them; pages count from 1. */
  page(catchId: number, viewer: User | undefined, { page = 1, size = 10, oldestFirst = false }): Comment[] {
    const way = oldestFirst ? 'ASC' : 'DESC'
    return this.read(
      viewer,
      `catch_id = ? AND parent_id IS NULL ORDER BY created_at ${way}, id ${way} LIMIT ? OFFSET ?`,
      ...[catchId, size, (page - 1) * size],
    )
  }

  countTopmost(catchId: number): number {
    const sql = 'SELECT count(*) AS n FROM comments WHERE catch_id = ? AND parent_id IS NULL'
    return this.database.get<{ n: number }>(sql, catchId)!.n
  }

  /**
   * Apps show two: the last word of the catch's author, which others could hide by talking on, and the newest, as whoever
   * answers wants to see that it was heard.
   */
  answersTo = (id: number, viewer: User | undefined): Comment[] =>
    this.read(
      viewer,
      `parent_id = ? ORDER BY id = (${lastOfAuthor}) DESC, created_at DESC, id DESC LIMIT 50`,
      ...[id, id],
    )

  /** False when there is none. */
  remove(id: number): boolean {
    return this.database.transaction(() => this.takeOut('id', id))
  }

  /** All that somebody has said. */
  removeOf(userId: number) {
    this.database.transaction(() => this.takeOut('user_id', userId))
  }

  /** The answers of others stay, below an empty comment. */
  private takeOut(by: 'id' | 'user_id', value: number): boolean {
    const isFound = this.database.run(`${empty} ${by} = ?`, value).changes > 0
    this.database.run(removeUnanswered)
    this.database.run(
      'DELETE FROM comment_praises WHERE comment_id IN (SELECT id FROM comments WHERE user_id = 0)',
    )
    return isFound
  }

  /** Once for each user, however often he says so. */
  praiseCatch(catchId: number, userId: number) {
    this.database.run('INSERT OR IGNORE INTO catch_praises VALUES (?, ?)', catchId, userId)
  }

  praiseComment(commentId: number, userId: number) {
    this.database.run('INSERT OR IGNORE INTO comment_praises VALUES (?, ?)', commentId, userId)
  }

  hasPraised(catchId: number, viewer?: User): boolean {
    const sql = 'SELECT 1 FROM catch_praises WHERE catch_id = ? AND user_id = ?'
    return viewer !== undefined && this.database.has(sql, catchId, viewer.id)
  }

  private read(viewer: User | undefined, condition: string, ...values: number[]): Comment[] {
    return this.database.all(`SELECT ${columns} FROM comments WHERE ${condition}`, viewer?.id, ...values)
  }
}
