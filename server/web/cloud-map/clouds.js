export const hourMs = 3_600_000
/** Where the pictures of the hours lie. */
export const box = { west: 96, south: 10, east: 136, north: 50 }
/** Degrees that the weather wanders east in an hour: between two hours it glides on. */
const drift = 0.32

/** The layer of clouds and rain: blends the pictures of two hours while both move on with the wind. */
export class Clouds {
  canvas = Object.assign(document.createElement('canvas'), { width: 1000, height: 1180 })
  pictures = new Map()

  /** @param events `arrived` and `failed` are called for a picture that had to be fetched */
  constructor(map, events) {
    this.map = map
    this.events = events
    const { west, south, east, north } = box
    const coordinates = [
      [west, north],
      [east, north],
      [east, south],
      [west, south],
    ]
    map.addSource('clouds', { type: 'canvas', canvas: this.canvas, animate: false, coordinates })
    map.addLayer(
      { id: 'clouds', type: 'raster', source: 'clouds', paint: { 'raster-fade-duration': 0 } },
      'coasts',
    )
  }

  /** @param hour since 1970, with its fraction; gives whether all that it takes is there */
  show(hour) {
    const before = this.picture(Math.floor(hour))
    const after = this.picture(Math.ceil(hour))
    if (!before || !after) return false
    this.draw(before, after, hour % 1)
    return true
  }

  draw(before, after, share) {
    const { width, height } = this.canvas
    const pen = this.canvas.getContext('2d')
    const hourWidth = (drift * width) / (box.east - box.west)
    pen.globalCompositeOperation = 'copy'
    pen.globalAlpha = 1 - share
    pen.drawImage(before, share * hourWidth, 0, width, height)
    pen.globalCompositeOperation = 'lighter'
    pen.globalAlpha = share
    pen.drawImage(after, (share - 1) * hourWidth, 0, width, height)
    this.copyToMap()
  }

  /** The map takes the canvas over with its next frame. */
  copyToMap() {
    const source = this.map.getSource('clouds')
    source.play()
    this.map.once('render', () => source.pause())
  }

  /** Nothing while it is on its way. */
  picture(hour) {
    const known = this.pictures.get(hour)
    if (known) return known.complete ? known : undefined
    const picture = new Image()
    picture.onload = this.events.arrived
    picture.onerror = () => {
      this.pictures.delete(hour)
      this.events.failed()
    }
    picture.src = `hours/${hour}.webp`
    this.pictures.set(hour, picture)
    return undefined
  }
}
