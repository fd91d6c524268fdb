type ImageFormat = 'png' | 'jpg' | 'webp'

const startsWith = (bytes: Uint8Array, at: number, signature: number[]) =>
  signature.every((byte, i) => bytes[at + i] === byte)

/** By the first bytes; what isn't known counts as JPEG. */
export function detectImageFormat(bytes: Uint8Array): ImageFormat {
  if (startsWith(bytes, 0, [0x89, 0x50, 0x4e, 0x47])) return 'png'
  const isWebp =
    startsWith(bytes, 0, [0x52, 0x49, 0x46, 0x46]) && startsWith(bytes, 8, [0x57, 0x45, 0x42, 0x50])
  return isWebp ? 'webp' : 'jpg'
}

/** The name as it is when it says its format, else with the format that the bytes have. */
export async function imageFileName(name: string, image: Blob): Promise<string> {
  if (/\.(jpe?g|png|webp)$/i.test(name)) return name
  return `${name}.${detectImageFormat(new Uint8Array(await image.slice(0, 12).arrayBuffer()))}`
}
