/*
 * Seals a key and opens it again, then checks the error for each kind of spoilt delivery and which
 * key lengths AES takes.
 */
import { expect, test } from 'vitest'
import { openSignKey, sealSignKey } from './sealedKey'
import { isAesKeyLength } from './signature'

test('a delivered key opens with its client id only', () => {
  const clientId = 'tkvrel0123456789abcdef0123456789'
  const delivered = sealSignKey('钥匙 key', clientId)
  expect(openSignKey(delivered, clientId)).toBe('钥匙 key')
  // The URL-safe alphabet with percent-encoding must open just as well.
  expect(openSignKey(encodeURIComponent(delivered.replaceAll('+', '-').replaceAll('/', '_')), clientId)).toBe(
    '钥匙 key',
  )
  // Sixteen bytes are a vector with nothing sealed behind it.
  expect(() => openSignKey(btoa('x'.repeat(16)), clientId)).toThrow('签名密钥解码失败: 密文长度不足')
  expect(() => openSignKey('%%%', clientId)).toThrow('签名密钥解码失败')
  // The 24 bytes after the vector are no whole number of AES blocks.
  expect(() => openSignKey(btoa('x'.repeat(40)), clientId)).toThrow('签名密钥解密失败')
  // Bytes count, not characters: eight of 钥 make 24 in UTF-8.
  expect(['a'.repeat(20), 'a'.repeat(32), '', '钥'.repeat(8)].map(isAesKeyLength)).toEqual([
    false,
    true,
    false,
    true,
  ])
})
