/** How the files of each format begin, with a letter for each byte. */
const beginnings = {
  png: /^\x89PNG/,
  jpg: /^\xff\xd8\xff/,
  webp: /^RIFF.{4}WEBP/s,
  gif: /^GIF8/,
  avif: /^.{4}ftypavi/s,
}
type ImageFormat = keyof typeof beginnings
const formats = Object.keys(beginnings) as ImageFormat[]

/** Missing for what is no picture. */
export function imageFormat(file: ArrayBuffer): ImageFormat | undefined {
  const beginning = String.fromCharCode(...new Uint8Array(file.slice(0, 12)))
  return formats.find(format => beginnings[format].test(beginning))
}
