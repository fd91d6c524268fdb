import type { Map as Engine } from 'maplibre-gl'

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
  image.crossOrigin = 'anonymous'
  image.src = address
  try {
    await image.decode()
  } catch {
    // A picture that cannot be had leaves its place empty; names and lines show all the same.
    return undefined
  }
  // A photo has all its dots already; only drawings gain by being drawn larger.
  const ratio = image.naturalWidth <= 128 ? sharpness : 1
  const canvas = document.createElement('canvas')
  canvas.width = image.naturalWidth * ratio
  canvas.height = image.naturalHeight * ratio
  const context = canvas.getContext('2d')
  if (!context || canvas.width === 0) return undefined
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  return { data: context.getImageData(0, 0, canvas.width, canvas.height), ratio }
}
