/*
 * Encrypts a signing key with AES in CBC mode under the bytes of a client id, and opens it again.
 * What travels is base64 of a 16-byte vector followed by the ciphertext, so both functions must
 * agree on that layout.
 */
import { cbc } from '@noble/ciphers/aes.js'
import { randomBytes, utf8ToBytes } from '@noble/hashes/utils.js'
import { toBase64 } from './signature'

/** A signing key on its way to the phone whose client id is `clientId`. */
export function sealSignKey(key: string, clientId: string): string {
  const vector = randomBytes(16)
  // The client id itself is the AES key, so it must have 16, 24 or 32 bytes in UTF-8.
  const sealed = cbc(utf8ToBytes(clientId), vector).encrypt(utf8ToBytes(key))
  return toBase64(new Uint8Array([...vector, ...sealed]))
}

export function openSignKey(delivered: string, clientId: string): string {
  const bytes = deliveredBytes(delivered)
  try {
    const opened = cbc(utf8ToBytes(clientId), bytes.subarray(0, 16)).decrypt(bytes.subarray(16))
    return new TextDecoder().decode(opened)
  } catch (error) {
    throw new Error(`签名密钥解密失败: ${reasonOf(error)}`)
  }
}

function deliveredBytes(delivered: string): Uint8Array {
  try {
    const bytes = fromBase64(decodeURIComponent(delivered))
    // Thrown inside the `try`, so it reaches the caller with the prefix added below.
    if (bytes.length <= 16) throw new Error('密文长度不足')
    return bytes
  } catch (error) {
    throw new Error(`签名密钥解码失败: ${reasonOf(error)}`)
  }
}

const reasonOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/**
 * Takes both base64 alphabets; `atob` gives one character per byte.
 */
const fromBase64 = (text: string) =>
  Uint8Array.from(atob(text.replaceAll('-', '+').replaceAll('_', '/')), char => char.charCodeAt(0))
