/** Reads an answer to its end, and hands on each piece as it comes. */
export async function readPieces({ body }: Response, take: (piece: Uint8Array<ArrayBuffer>) => void) {
  for (const reader = body?.getReader(); reader; ) {
    const { done, value } = await reader.read()
    if (done) return
    take(value)
  }
}
