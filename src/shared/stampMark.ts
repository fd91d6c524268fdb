/** With this begin the names of photos that bear their place, and the ids under which they go up. */
export const stampMark = 'watermark_'

const letters = [...stampMark].map(letter => letter.charCodeAt(0))

/** The same as a comment in a JPEG, right behind its first two bytes: phones may give its file another name. */
export const stampComment = new Uint8Array([0xff, 0xfe, 0, letters.length + 2, ...letters])

/** Bytes of a photo in which the comment must begin. Programs may put other notes before it. */
const head = 2 ** 17

export async function hasStampComment(photo: Blob): Promise<boolean> {
  const decoder = new TextDecoder('latin1')
  const beginning = decoder.decode(await photo.slice(0, head).arrayBuffer())
  return beginning.includes(decoder.decode(stampComment))
}

export const withStampComment = (jpeg: Blob) =>
  new Blob([jpeg.slice(0, 2), stampComment, jpeg.slice(2)], { type: jpeg.type })
