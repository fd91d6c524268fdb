import sharp, { type ResizeOptions } from 'sharp'

// Else it keeps pictures and threads for the next ones.
sharp.cache(false)
sharp.concurrency(1)

/** `longer` and `shorter`: at most so many pixels has that side; `square` cuts off what stands over. */
export interface NewSize {
  longer?: number
  shorter?: number
  square?: boolean
}

/** Upright, on white, and without the position and all else that a camera writes into its files. */
export function redrawn(file: Uint8Array, size: NewSize): Promise<Buffer> {
  return sharp(file)
    .autoOrient()
    .resize(boxFor(size))
    .flatten({ background: '#fff' })
    .jpeg({ quality: 86 })
    .toBuffer()
}

function boxFor({ longer, shorter, square }: NewSize): ResizeOptions {
  if (square) return { width: shorter, height: shorter, fit: 'cover' }
  const side = shorter ?? longer
  return { width: side, height: side, fit: shorter ? 'outside' : 'inside', withoutEnlargement: true }
}
