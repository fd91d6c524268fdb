import { randomBytes } from 'node:crypto'
import { imageSize } from 'image-size'
import { LRUCache } from 'lru-cache'
import { stampMark } from '../../src/shared/stampMark'
import type { Users } from '../account/users'
import { Refusal, refuse } from '../answers'
import type { Database } from '../database'
import { digest } from '../digest'
import type { DrawingOffice, PictureOrder } from '../drawing/DrawingOffice'
import type { NewSize } from './redrawn'
import { UnusedPictures } from './UnusedPictures'

/** Nothing when there is no such picture. */
type OrderOf = (name: string) => PictureOrder | undefined
type LazyOrder = PictureOrder | (() => PictureOrder)

/** What is known of a picture stands apart from its bytes, all of which SQLite would read to get there. */
const tables = `
  CREATE TABLE pictures (name TEXT PRIMARY KEY, jpeg BLOB NOT NULL);
  CREATE TABLE picture_notes (
    name TEXT PRIMARY KEY, user_id INTEGER, upload_id TEXT, saved_at INTEGER NOT NULL,
    was_named INTEGER NOT NULL DEFAULT 0);
  CREATE UNIQUE INDEX pictures_of_uploads ON picture_notes (user_id, upload_id);
`

export interface Owner {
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
  private readonly drawn = new Map<string, OrderOf>()
  /** What can be made again, while there is room; once for all who ask for it at the same time. */
  private readonly made = new LRUCache<string, Buffer, { order: LazyOrder }>({
    maxSize: 48 * 1024 * 1024,
    sizeCalculation: picture => picture.length,
    fetchMethod: (_name, _old, { context }) => this.office.draw(context.order),
    ignoreFetchAbort: true,
  })
  readonly unused: UnusedPictures

  constructor(
    private readonly database: Database,
    private readonly users: Users,
    private readonly office: DrawingOffice,
    private readonly now: () => number,
  ) {
    database.tables('pictures', [tables])
    this.unused = new UnusedPictures(database, office, now)
  }

  /** Answers "/files/<kind>-<name>.jpg" for a feature whose sample pictures are drawn, not stored. */
  draw(kind: string, order: OrderOf) {
    this.drawn.set(kind, order)
  }

  /**
   * Keeps a picture under a name of its own choice, upright, and without its position and other data. A phone
   * that lost the answer and sends the same upload again learns the address that it has already.
   */
  async save(file: Uint8Array, { userId, uploadId, name = this.newName(userId, uploadId) }: Owner = {}) {
    const known = this.nameOf(userId, uploadId)
    if (known) return `/files/${known}`
    refuseOddFiles(file)
    const jpeg = await this.office.draw(['redrawn', file, { longer: longestSide }]).catch(refuseDamaged)
    this.database.transaction(() => {
      // Meanwhile the account may have gone.
      if (userId !== undefined && !this.users.find(userId)) refuse('登录状态已失效，请重新登录', 403)
      // The repeated upload may have been quicker.
      const note =
        'INSERT OR IGNORE INTO picture_notes (name, user_id, upload_id, saved_at) VALUES (?, ?, ?, ?)'
      const { changes } = this.database.run(note, name, userId, uploadId, this.now())
      if (changes > 0) this.database.run('REPLACE INTO pictures (name, jpeg) VALUES (?, ?)', name, jpeg)
    })
    return `/files/${this.nameOf(userId, uploadId) ?? name}`
  }

  /** Under which a picture will be kept; for the same upload of the same account always the same. */
  newName(userId?: number, uploadId?: string): string {
    const random =
      userId !== undefined && uploadId
        ? digest(`${userId} ${uploadId}`).slice(0, 24)
        : randomBytes(12).toString('hex')
    return `${random}.jpg`
  }

  /** Only those that this account has sent. */
  remove(addresses: readonly string[], userId: number) {
    const sql = 'DELETE FROM picture_notes WHERE name = ? AND user_id = ?'
    for (const address of addresses) this.database.run(sql, address.replace('/files/', ''), userId)
  }

  /** Whether there is such a picture, by its address. */
  has = (address: string): boolean => {
    const name = address.replace('/files/', '')
    return (
      this.drawingOf(name) !== undefined ||
      this.database.has('SELECT 1 FROM picture_notes WHERE name = ?', name)
    )
  }

  /** Whether it shows where it was taken, as the phone that sent it has said by the id of the upload. */
  isStamped = (address: string): boolean =>
    this.database.has(
      "SELECT 1 FROM picture_notes WHERE name = ? AND upload_id LIKE ? || '%'",
      ...[address.replace('/files/', ''), stampMark],
    )

  async read(name: string, size?: NewSize): Promise<Uint8Array | undefined> {
    if (!this.has(name)) return undefined
    const drawing = this.drawingOf(name)
    const drawn = drawing && (await this.make(name, drawing))
    const whole = () => drawn ?? this.stored(name)
    if (!size) return whole()
    const smaller = () => ['redrawn', whole(), size] satisfies PictureOrder
    return this.make(`${name} ${JSON.stringify(size)}`, smaller).catch(refuseDamaged)
  }

  /** For what is drawn, not stored: the same name always stands for the same picture. */
  async make(name: string, order: LazyOrder): Promise<Buffer> {
    return (await this.made.fetch(name, { context: { order } }))!
  }

  close = () => this.unused.close()

  private nameOf(userId?: number, uploadId?: string): string | undefined {
    const sql = 'SELECT name FROM picture_notes WHERE user_id = ? AND upload_id = ?'
    return this.database.get<{ name: string }>(sql, userId, uploadId)?.name
  }

  private drawingOf(name: string): PictureOrder | undefined {
    const [, kind = '', rest = ''] = /^([a-z]+)-(.+)\.\w+$/i.exec(name) ?? []
    return this.drawn.get(kind)?.(rest)
  }

  private stored(name: string): Uint8Array {
    const sql = 'SELECT jpeg FROM pictures WHERE name = ?'
    return this.database.get<{ jpeg: Uint8Array }>(sql, name)?.jpeg ?? refuse('图片不存在', 404)
  }
}

/** Ahead of unfolding a picture that somebody has sent. */
export function refuseOddFiles(file: Uint8Array) {
  const { width, height, type } = sizeOf(file)
  if (!acceptedTypes.includes(type ?? '')) refuse('只能上传图片文件', 415)
  if (width * height > mostPixels) refuse('图片尺寸太大，请缩小后重试', 413)
}

/** Whatever else went wrong may go well another time. */
export function refuseDamaged(error: unknown): never {
  if (error instanceof Refusal) throw error
  refuse('图片已损坏', 415)
}

function sizeOf(file: Uint8Array) {
  try {
    return imageSize(file)
  } catch {
    return { width: 0, height: 0, type: undefined }
  }
}
