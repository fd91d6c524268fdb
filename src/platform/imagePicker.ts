/** Lets the user take a picture or choose one; nothing comes back when they change their mind. */
export function pickImage(source: 'camera' | 'library'): Promise<File | undefined> {
  return new Promise(resolve => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    if (source === 'camera') input.capture = 'environment'
    input.addEventListener('change', () => resolve(input.files?.[0]), { once: true })
    input.addEventListener('cancel', () => resolve(undefined), { once: true })
    input.click()
  })
}

/** A JPEG whose longer side has at most so many pixels: a phone's photo is far larger than what is shown. */
export async function smallerImage(image: Blob, longestSide: number, quality = 0.88): Promise<Blob> {
  const bitmap = await createImageBitmap(image)
  const factor = Math.min(1, longestSide / Math.max(bitmap.width, bitmap.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(bitmap.width * factor)
  canvas.height = Math.round(bitmap.height * factor)
  canvas.getContext('2d')?.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  bitmap.close()
  return new Promise((resolve, reject) => {
    const done = (smaller: Blob | null) => (smaller ? resolve(smaller) : reject(new Error('图片处理失败')))
    canvas.toBlob(done, 'image/jpeg', quality)
  })
}
