import { randomBytes } from 'node:crypto'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import { imageSize } from 'image-size'
import { refuse } from '../api'
import type { Database } from '../database'
import type { Users } from '../account/users'

type Draw = (name: string) => Uint8Array | undefined

const tables = 'CREATE TABLE pictures (name TEXT PRIMARY KEY, jpeg BLOB NOT NULL, user_id INTEGER)'

const acceptedTypes = ['jpg', 'png', 'webp', 'gif']
const longestSide = 2048
/** A small file can unfold into a picture that fills the memory. */
const mostPixels = 120_000_000

/** The image host: what users send, and the drawn pictures of the sample world. */
export class Pictures {
  private readonly drawn = new Map<string, Draw>()

  constructor(
    private readonly database: Database,
    users: Users,
  ) {
    database.tables('pictures', [tables])
    users.whenRemoved(id => database.run('DELETE FROM pictures WHERE user_id = ?', id))
  }

  /** Answers "/files/<kind>-<name>.jpg" for a feature whose sample pictures are drawn, not stored. */
  draw(kind: string, draw: Draw) {
    this.drawn.set(kind, draw)
  }

  /** Keeps a picture under a name of its own choice, upright, and without its position and other data. */
  async save(file: Uint8Array, userId?: number): Promise<string> {
    const { width, height, type } = sizeOf(file)
    if (!acceptedTypes.includes(type ?? '') || width * height > mostPixels) refuse('只能上传图片文件', 415)
    const jpeg = await redrawn(file, (w, h) => fitInto(longestSide, w, h)).catch(() =>
      refuse('图片已损坏', 415),
    )
    const name = `${randomBytes(12).toString('hex')}.jpg`
    this.database.run('INSERT INTO pictures VALUES (?, ?, ?)', name, jpeg, userId)
    return `/files/${name}`
  }

  /** `side`: the shorter side of a smaller version; `square` cuts off what stands over. */
  async read(name: string, side?: number, square = false): Promise<Uint8Array | undefined> {
    const [, kind = '', rest = ''] = /^([a-z]+)-(.+)\.\w+$/i.exec(name) ?? []
    const sql = 'SELECT jpeg FROM pictures WHERE name = ?'
    const whole = this.drawn.get(kind)?.(rest) ?? this.database.get<{ jpeg: Uint8Array }>(sql, name)?.jpeg
    if (!whole || !side) return whole
    return redrawn(whole, (width, height) => (square ? [side, side] : cover(side, width, height)))
  }
}

function sizeOf(file: Uint8Array) {
  try {
    return imageSize(file)
  } catch {
    return { width: 0, height: 0, type: undefined }
  }
}

type Size = [width: number, height: number]

const fitInto = (side: number, width: number, height: number): Size =>
  scaled(Math.min(1, side / Math.max(width, height)), width, height)

const cover = (side: number, width: number, height: number): Size =>
  scaled(Math.min(1, side / Math.min(width, height)), width, height)

const scaled = (factor: number, width: number, height: number): Size => [
  Math.max(1, Math.round(width * factor)),
  Math.max(1, Math.round(height * factor)),
]

async function redrawn(
  file: Uint8Array,
  sizeFor: (width: number, height: number) => Size,
): Promise<Uint8Array> {
  const image = await loadImage(file)
  const [width, height] = sizeFor(image.width, image.height)
  const canvas = createCanvas(width, height)
  const pen = canvas.getContext('2d')
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, width, height)
  pen.imageSmoothingQuality = 'high'
  const factor = Math.max(width / image.width, height / image.height)
  const [w, h] = [image.width * factor, image.height * factor]
  pen.drawImage(image, (width - w) / 2, (height - h) / 2, w, h)
  return canvas.encode('jpeg', 86)
}
