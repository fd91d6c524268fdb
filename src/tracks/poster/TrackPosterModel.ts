import { observableRef, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { clamp } from '../../base/numbers'
import type { PageLife } from '../../common/PageLife'
import { mapPicture } from '../../map/mapPicture'
import { elementPicture } from '../../media/elementPicture'
import { logWarning } from '../../platform/log'
import type { PlaybackPoint } from '../playback/playbackPoint'
import { TrackMap } from '../playback/TrackMap'
import { isUsablePicture, posterTrackSegments } from './posterMap'
import type { PosterMap, PosterSize } from './TrackPosterCard'

/** Makes the poster: first a picture of the track on a map, which then lies under the poster's texts. */
export class TrackPosterModel {
  readonly track: TrackMap
  map?: PosterMap
  /** There is a picture of the map, or there will be none. */
  mapDone = false

  constructor(
    life: PageLife,
    private readonly points: readonly PlaybackPoint[],
    readonly size: PosterSize,
  ) {
    const { width, height } = size
    // Above and below stand the texts.
    const inset = { left: width * 0.12, right: width * 0.12, top: height * 0.34, bottom: height * 0.38 }
    const places = points.map(({ position }) => position)
    this.track = new TrackMap(life, inset, places, posterTrackSegments(points))
    makeModel<this, 'points'>(this, { map: observableRef, track: false, size: false, points: false })
  }

  async draw(card: HTMLElement): Promise<Blob> {
    const pixelRatio = posterPixelRatio(this.size)
    if (!this.mapDone) {
      const map = await this.drawMap(pixelRatio).catch(error => {
        logWarning('[TrackSharePoster] capture hidden map failed', error)
        return undefined
      })
      runInAction(() => {
        this.map = map
        this.mapDone = true
      })
      await nextFrame()
    }
    return elementPicture(card, pixelRatio)
  }

  private async drawMap(pixelRatio: number): Promise<PosterMap | undefined> {
    const { map, source } = this.track
    const picture = await mapPicture(map, pixelRatio)
    const start = map.pointOf(this.points[0]!.position)
    const end = map.pointOf(this.points.at(-1)!.position)
    if (!picture || !start || !end || !isUsablePicture(pixelsOf(picture))) return undefined
    return { address: picture.toDataURL('image/jpeg', 0.92), start, end, notice: source?.sourcesNum }
  }
}

/** Sharp enough for a large screen, small enough for a phone's memory. */
const posterPixelRatio = ({ width, height }: PosterSize) =>
  clamp(Math.max(3200 / Math.max(width, height), devicePixelRatio), 3, 4.2)

/** Some pixels of every part are enough. */
function pixelsOf(picture: HTMLCanvasElement): Uint8ClampedArray {
  const small = document.createElement('canvas')
  small.width = 120
  small.height = 200
  const context = small.getContext('2d')!
  context.drawImage(picture, 0, 0, small.width, small.height)
  return context.getImageData(0, 0, small.width, small.height).data
}

/** When what has changed is on the page. */
const nextFrame = () =>
  new Promise<void>(resolve => requestAnimationFrame(() => requestAnimationFrame(() => resolve())))
