import type { Map as Engine } from 'maplibre-gl'
import { fetchByBrowser } from '../platform/phoneNetwork'

/** Icons are drawn up to twice their own size, on screens with up to three dots for each pixel. */
const sharpness = 4

/** Puts a picture on the map when the style first names it. */
export function providePictures(engine: Engine, addressOf: (name: string) => string | undefined) {
  engine.setMissingStyleImageResolver(async name => {
    const address = addressOf(name)
    const picture = address && (await loadPicture(address))
    if (picture && !engine.hasImage(name)) engine.addImage(name, picture.data, { pixelRatio: picture.ratio })
  })
}

async function loadPicture(address: string): Promise<{ data: ImageData; ratio: number } | undefined> {
  const image = new Image()
  try {
    image.src = URL.createObjectURL(await download(address))
    await image.decode()
  } catch {
    // A picture that cannot be had leaves its place empty; names and lines show all the same.
    return undefined
  } finally {
    URL.revokeObjectURL(image.src)
  }
  // Only small drawings get sharper by being drawn larger; a photo doesn't.
  const ratio = image.naturalWidth <= 128 ? sharpness : 1
  const canvas = document.createElement('canvas')
  canvas.width = image.naturalWidth * ratio
  canvas.height = image.naturalHeight * ratio
  const context = canvas.getContext('2d')
  if (!context || canvas.width === 0) return undefined
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  return { data: context.getImageData(0, 0, canvas.width, canvas.height), ratio }
}

/** By the browser, whose cache serves without a network. On a phone also from hosts that refuse web pages. */
async function download(address: string): Promise<Blob> {
  const answer = await fetchByBrowser(address).catch(() => fetch(address))
  return answer.blob()
}
