import { readPieces } from '../../net/readPieces'
import { fetchByBrowser } from '../../platform/phoneNetwork'

/**
 * A picture's bytes, telling which part of them has come where the server names the whole. Where another host
 * keeps its bytes from scripts, the address itself comes back, which an `img` may still show.
 */
export async function downloadPicture(
  address: string,
  signal: AbortSignal,
  onPart: (part: number) => void,
): Promise<Blob | string> {
  const response = await fetchByBrowser(address, { signal }).catch(() => undefined)
  if (!response) return address
  if (!response.ok || !response.body) throw new Error(`图片加载失败: HTTP ${response.status}`)
  const whole = Number(response.headers.get('content-length'))
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let come = 0
  await readPieces(response, piece => {
    pieces.push(piece)
    come += piece.length
    if (whole > 0) onPart(Math.min(1, come / whole))
  })
  return new Blob(pieces, { type: response.headers.get('content-type') ?? '' })
}
