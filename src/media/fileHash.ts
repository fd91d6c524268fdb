import { sha1 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'

/** SHA-1, by which the server knows a photo again. The browser's own is quicker, but missing on plain http. */
export async function fileHash(file: Blob): Promise<string> {
  const bytes = await file.arrayBuffer()
  const digest = globalThis.crypto.subtle
    ? new Uint8Array(await crypto.subtle.digest('SHA-1', bytes))
    : sha1(new Uint8Array(bytes))
  return bytesToHex(digest)
}
