import { randomBytes } from 'node:crypto'
import { imageSize } from 'image-size'
import { LRUCache } from 'lru-cache'
import { dayMs, hourMs } from '../../src/base/chinaTime'
import { stampMark } from '../../src/media/stampMark'
import type { Users } from '../account/users'
import { refuse } from '../answers'
import type { Database } from '../database'
import { digest } from '../digest'
import { DrawingOffice } from '../drawing/DrawingOffice'
import type { NewSize, PictureOrder } from './drawings'

/** Nothing when there is no such picture. */
type Order = (name: string) => PictureOrder | undefined

const tables = 'CREATE TABLE pictures (name TEXT PRIMARY KEY, jpeg BLOB NOT NULL, user_id INTEGER)'
const uploadIds = `
  ALTER TABLE pictures ADD COLUMN upload_id TEXT;
  CREATE UNIQUE INDEX pictures_of_uploads ON pictures (user_id, upload_id);
`
const savedAt = 'ALTER TABLE pictures ADD COLUMN saved_at INTEGER NOT NULL DEFAULT 0'

/** Wherever a photo may be named: in any text but those of large tables that never do so. */
const textColumns = `
  SELECT tables.name AS "table", columns.name AS "column"
    FROM sqlite_schema AS tables, pragma_table_info(tables.name) AS columns
    WHERE tables.type = 'table' AND tables.name NOT IN ('pictures', 'track_points', 'usage_events')
      AND columns.type NOT IN ('INTEGER', 'REAL', 'BLOB')`

const wasNamed = 'ALTER TABLE pictures ADD COLUMN was_named INTEGER NOT NULL DEFAULT 0'

/**
 * So long photos stay that nothing names. One of a user that nothing has named so far may belong to a marker or a form
 * that his phone has yet to send, and may have no copy there.
 */
const unusedStay = { guest: dayMs, user: 30 * dayMs, unsent: 400 * dayMs }

interface Owner {
  userId?: number
  /** Of the phone's own choice. */
  uploadId?: string
  /** Given out by `newName` beforehand. */
  name?: string
}

/** Bytes. */
export const largestPicture = 15 * 1024 * 1024

const acceptedTypes = ['jpg', 'png', 'webp', 'gif']
const longestSide = 2048
/** A small file can unfold into a picture that fills the memory. The app sends photos far smaller than this. */
const mostPixels = 25_000_000

/** The image host: what users send, and the drawn pictures of the sample world. */
export class Pictures {
  private readonly drawn = new Map<string, Order>()
  private readonly office = new DrawingOffice<PictureOrder>(new URL('./drawings.ts', import.meta.url), 2)
  /** What can be made again: once for all who ask, and kept while there is room. */
  private readonly made = new LRUCache<string, Buffer, { order: PictureOrder }>({
    maxSize: 48 * 1024 * 1024,
    sizeCalculation: picture => picture.length,
    fetchMethod: (_, __, { context }) => this.office.draw(context.order),
  })
  private cleanedAt = 0

  constructor(
    private readonly database: Database,
    users: Users,
    private readonly now: () => number,
  ) {
    // Those that were there before count as new.
    const begin = () => void database.run('UPDATE pictures SET saved_at = ?', now())
    database.tables('pictures', [tables, uploadIds, savedAt, begin, wasNamed])
    users.haveRowsIn('pictures')
  }

  /** Answers "/files/<kind>-<name>.jpg" for a feature whose sample pictures are drawn, not stored. */
  draw(kind: string, order: Order) {
    this.drawn.set(kind, order)
  }

  /**
   * Keeps a picture under a name of its own choice, upright, and without its position and other data. A phone
   * that lost the answer and sends the same upload again learns the address that it has already.
   */
  async save(file: Uint8Array, { userId, uploadId, name = this.newName() }: Owner = {}): Promise<string> {
    const known = this.nameOf(userId, uploadId)
    if (known) return `/files/${known}`
    refuseOddFiles(file)
    this.removeUnused()
    const jpeg = await this.office.draw(['redrawn', file, { longer: longestSide }]).catch(refuseDamaged)
    // The repeated upload may have been quicker.
    const sql = 'INSERT OR IGNORE INTO pictures VALUES (?, ?, ?, ?, ?, 0)'
    this.database.run(sql, name, jpeg, userId, uploadId, this.now())
    return `/files/${this.nameOf(userId, uploadId) ?? name}`
  }

  /** Under which a picture will be kept; for the same upload of the same account always the same. */
  newName(userId?: number, uploadId?: string): string {
    const random = uploadId ? digest(`${userId} ${uploadId}`).slice(0, 24) : randomBytes(12).toString('hex')
    return `${random}.jpg`
  }

  /** Only those that this account has sent. */
  remove(addresses: readonly string[], userId: number) {
    for (const address of addresses)
      this.database.run(
        'DELETE FROM pictures WHERE name = ? AND user_id = ?',
        address.replace('/files/', ''),
        userId,
      )
  }

  /** Whether there is such a picture, by its address. */
  has = (address: string): boolean => {
    const name = address.replace('/files/', '')
    return (
      this.drawingOf(name) !== undefined || this.database.has('SELECT 1 FROM pictures WHERE name = ?', name)
    )
  }

  /** Whether it shows where it was taken, as the phone that sent it has said by the id of the upload. */
  isStamped = (address: string): boolean =>
    this.database.has(
      "SELECT 1 FROM pictures WHERE name = ? AND upload_id LIKE ? || '%'",
      ...[address.replace('/files/', ''), stampMark],
    )

  async read(name: string, size?: NewSize): Promise<Uint8Array | undefined> {
    const whole = await this.readWhole(name)
    if (!whole || !size) return whole
    return this.make(`${name} ${JSON.stringify(size)}`, ['redrawn', whole, size]).catch(refuseDamaged)
  }

  /** For what is drawn, not stored: the same name always stands for the same picture. */
  async make(name: string, order: PictureOrder): Promise<Buffer> {
    return (await this.made.fetch(name, { context: { order } })) ?? refuse('图片不存在', 404)
  }

  close = () => this.office.close()

  /** At most once an hour, as it reads a great deal. */
  private removeUnused() {
    const now = this.now()
    if (now < this.cleanedAt + hourMs) return
    this.cleanedAt = now
    const named = this.database
      .all<{ table: string; column: string }>(textColumns)
      .flatMap(({ table, column }) =>
        this.database
          .all<{ text: string }>(`SELECT "${column}" AS text FROM "${table}" WHERE "${column}" LIKE '%.jpg%'`)
          .flatMap(({ text }) => text.match(/[0-9a-f]{24}\.jpg/g) ?? []),
      )
    const names = JSON.stringify(named)
    const { guest, user, unsent } = unusedStay
    this.database.runIfPossible(
      `UPDATE pictures SET was_named = 1 WHERE was_named = 0 AND name IN (SELECT value FROM json_each(?))`,
      names,
    )
    this.database.runIfPossible(
      `DELETE FROM pictures WHERE name NOT IN (SELECT value FROM json_each(?))
        AND saved_at < CASE WHEN user_id IS NULL THEN ? WHEN was_named = 1 THEN ? ELSE ? END`,
      ...[names, now - guest, now - user, now - unsent],
    )
  }

  private nameOf(userId?: number, uploadId?: string): string | undefined {
    const sql = 'SELECT name FROM pictures WHERE user_id = ? AND upload_id = ?'
    return this.database.get<{ name: string }>(sql, userId, uploadId)?.name
  }

  private drawingOf(name: string): PictureOrder | undefined {
    const [, kind = '', rest = ''] = /^([a-z]+)-(.+)\.\w+$/i.exec(name) ?? []
    return this.drawn.get(kind)?.(rest)
  }

  private async readWhole(name: string): Promise<Uint8Array | undefined> {
    const order = this.drawingOf(name)
    if (order) return this.make(name, order)
    const sql = 'SELECT jpeg FROM pictures WHERE name = ?'
    return this.database.get<{ jpeg: Uint8Array }>(sql, name)?.jpeg
  }
}

/** Ahead of unfolding a picture that somebody has sent. */
export function refuseOddFiles(file: Uint8Array) {
  const { width, height, type } = sizeOf(file)
  if (!acceptedTypes.includes(type ?? '')) refuse('只能上传图片文件', 415)
  if (width * height > mostPixels) refuse('图片尺寸太大，请缩小后重试', 413)
}

const refuseDamaged = () => refuse('图片已损坏', 415)

function sizeOf(file: Uint8Array) {
  try {
    return imageSize(file)
  } catch {
    return { width: 0, height: 0, type: undefined }
  }
}
