import sharp, { type ResizeOptions } from 'sharp'
import { sentScale } from '../../src/shared/sentSize'

// Else it keeps pictures and threads for the next ones.
sharp.cache(false)
sharp.concurrency(1)

/**
 * `longer` and `shorter`: at most so many pixels has that side, but very long pictures stay so large that their writing
 * can be read; `square` cuts off what stands over.
 */
export interface NewSize {
  longer?: number
  shorter?: number
  square?: boolean
}

/** Upright, on white, and without the position and all else that a camera writes into its files. */
export async function redrawn(file: Uint8Array, size: NewSize): Promise<Buffer> {
  return sharp(file)
    .autoOrient()
    .resize(await boxFor(file, size))
    .flatten({ background: '#fff' })
    .jpeg({ quality: 86 })
    .toBuffer()
}

async function boxFor(file: Uint8Array, { longer, shorter, square }: NewSize): Promise<ResizeOptions> {
  if (square) return { width: shorter, height: shorter, fit: 'cover' }
  const side = shorter ?? (longer && (await longerSide(file, longer)))
  return { width: side, height: side, fit: shorter ? 'outside' : 'inside', withoutEnlargement: true }
}

async function longerSide(file: Uint8Array, most: number): Promise<number> {
  const { width, height } = await sharp(file).metadata()
  return Math.round(sentScale(most, width, height) * Math.max(width, height))
}
