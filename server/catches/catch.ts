import { type Wgs84, wgs84 } from '../../src/base/coordinates'

export interface Catch extends AboutCatch {
  id: number
  userId: number
  speciesId: string
  /** Milliseconds, as is the next. */
  caughtAt: number
  createdAt: number
  /** Kilograms. */
  weight?: number
  city: string
  /** Missing where it is hidden from whoever asks. */
  place?: CatchPlace
  /** Others see it. One of a protected species they never do. */
  isShared: boolean
  /** Its author wants them to. */
  isSharingWished: boolean
  isPlaceHidden: boolean
  praiseCount: number
  commentCount: number
}

/** What is only shown, never searched or counted. */
export interface AboutCatch {
  content: string
  /** Addresses on the image host. */
  pictures: string[]
  /** Centimetres. */
  length?: number
  /** Nobody has measured the fish: it counts as a usual one of its species. */
  isLengthEstimated?: boolean
  isWeightEstimated?: boolean
  isReleased: boolean
  /** False when the angler himself has said which fish it is. */
  isRecognised?: boolean
}

export interface CatchPlace extends CatchAddress {
  position: Wgs84
  /** Of the spot, bridge or fishing ground, and of the water, where it was made at one. */
  placeId?: number
  waterId?: number
}

export interface CatchAddress {
  province: string
  district: string
  /** Of the district, six digits. */
  code: string
  /** What lies there, in short. */
  text: string
  /** Metres of water. */
  depth?: number
}

/** In the column `about`. */
export interface StoredAbout extends AboutCatch {
  isSharingWished: boolean
}

/** As it is stored: `about` and `address` are JSON. */
export interface CatchRow extends Omit<Catch, keyof StoredAbout | 'place'> {
  about: string
  lat?: number
  lng?: number
  placeId?: number
  waterId?: number
  address?: string
}

export const readCatch = ({ about, lat, lng, placeId, waterId, address, ...row }: CatchRow): Catch => ({
  ...row,
  ...(JSON.parse(about) as StoredAbout),
  place:
    lat === undefined || lng === undefined || address === undefined
      ? undefined
      : { ...(JSON.parse(address) as CatchAddress), position: wgs84(lat, lng), placeId, waterId },
})
