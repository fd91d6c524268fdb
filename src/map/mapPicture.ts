import { when } from 'mobx'
import type { MapRenderer } from './MapRenderer'

/** Tiles that have not come by then will not come soon. */
const patience = 15_000

/**
 * What a map shows once its tiles are there; missing where they don't come in time, as a picture of coarse ones
 * would be worse than none. Marks that lie over the map are not on it.
 */
export async function mapPicture(
  map: MapRenderer,
  pixelRatio: number,
): Promise<HTMLCanvasElement | undefined> {
  const end = Date.now() + patience
  await inTime(
    when(() => map.running),
    end,
  )
  const { engine } = map
  if (!engine) return undefined
  // The map notices only while it draws that no more tiles will come.
  const frames = setInterval(() => engine.triggerRepaint(), 200)
  await inTime(
    when(() => map.complete),
    end,
  )
  // Lines and names come after the tiles, and what is new fades in.
  await inTime(engine.once('idle'), end)
  clearInterval(frames)
  if (!map.sharp) return undefined
  engine.setPixelRatio(pixelRatio)
  return new Promise(resolve => {
    // The canvas can be read only while it is being drawn.
    engine.once('render', () => resolve(copyOf(engine.getCanvas())))
    engine.triggerRepaint()
  })
}

const inTime = (event: Promise<unknown>, end: number) =>
  Promise.race([event, new Promise(resolve => setTimeout(resolve, end - Date.now()))])

function copyOf(canvas: HTMLCanvasElement): HTMLCanvasElement {
  const copy = document.createElement('canvas')
  copy.width = canvas.width
  copy.height = canvas.height
  copy.getContext('2d')?.drawImage(canvas, 0, 0)
  return copy
}
