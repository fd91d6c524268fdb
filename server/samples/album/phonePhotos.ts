import { placeKind } from '../../../src/shared/placeKind'
import { catchableSpecies } from '../../world/fish/fish'
import { samplePlaces } from '../../world/places/samplePlaces'
import type { CameraNotes } from './cameraNotes'

export const photoWidth = 640
export const photoHeight = 480

/** More than a gallery loads at a time; what came from a chat and pictures of the screen know no place. */
const albums = [
  { name: 'Camera', photos: 92 },
  { name: 'WeiXin', photos: 9 },
  { name: 'Screenshots', photos: 4 },
]
const numbersOf = (album: number) => album * 1000

const hour = 3600
const china = 8 * hour
const spots = samplePlaces.filter(({ kind }) => kind === placeKind.spot)

export const spotOf = (number: number) => spots[Math.floor(number / 4) % spots.length]!

/** Which fish lies on a photo; nothing on the view of a spot. */
export const speciesOn = (number: number): string | undefined =>
  number % 4 === 3 ? undefined : catchableSpecies[(number * 7) % catchableSpecies.length]!.id

export const photoNumbers = albums.flatMap(({ photos }, album) =>
  Array.from({ length: photos }, (_, i) => numbersOf(album) + i),
)

/** A file that ended in the middle, as when the battery was empty. */
export const isDamaged = (number: number) => number === 6

/** What the camera has noted of a sample photo that was taken at this time. */
export function notesOf(number: number, takenAt: number): CameraNotes {
  const fromCamera = number < numbersOf(1)
  return {
    takenAt,
    turned: number % 11 === 2,
    position: fromCamera && number % 3 !== 1 ? spotOf(number).position : undefined,
  }
}

/** The photos on the phone that a browser plays: those of the last two months, the newest first. */
export function phonePhotos(now: number) {
  const today = Math.floor((now / 1000 + china) / (24 * hour)) * 24 * hour - china
  const photos = albums.flatMap(({ name: album, photos }, index) =>
    Array.from({ length: photos }, (_, i) => {
      const number = numbersOf(index) + i
      const daysAgo = 1 + Math.floor(i * 0.65)
      const takenAt = today - daysAgo * 24 * hour + (19 - (i % 3) * 5) * hour - number * 60
      const { position, turned } = notesOf(number, takenAt)
      const [width, height] = turned ? [photoHeight, photoWidth] : [photoWidth, photoHeight]
      const address = `/files/photo-${number}-${takenAt}.jpg`
      const clock = new Date((takenAt + china) * 1000).toISOString().replace(/[-:]|\..*/g, '')
      return {
        address,
        name: `IMG_${clock.replace('T', '_')}.jpg`,
        album,
        width,
        height,
        takenAt,
        lat: position?.lat,
        lng: position?.lng,
      }
    }),
  )
  return photos.sort((a, b) => b.takenAt - a.takenAt)
}
