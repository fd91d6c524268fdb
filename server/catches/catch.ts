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
  isShared: boolean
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
  isReleased: boolean
  /** Off: the angler himself has said which fish it is. */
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

export interface CatchRow {
  id: number
  userId: number
  speciesId: string
  caughtAt: number
  createdAt: number
  weight: number | null
  city: string
  isShared: number
  isPlaceHidden: number
  about: string
  praiseCount: number
  commentCount: number
  lat: number | null
  lng: number | null
  placeId: number | null
  waterId: number | null
  address: string | null
}

export function readCatch(row: CatchRow): Catch {
  const { id, userId, speciesId, caughtAt, createdAt, city, praiseCount, commentCount } = row
  return {
    id,
    userId,
    speciesId,
    caughtAt,
    createdAt,
    city,
    praiseCount,
    commentCount,
    ...(JSON.parse(row.about) as AboutCatch),
    weight: row.weight ?? undefined,
    isShared: row.isShared === 1,
    isPlaceHidden: row.isPlaceHidden === 1,
    place: placeOf(row),
  }
}

function placeOf({ lat, lng, placeId, waterId, address }: CatchRow): CatchPlace | undefined {
  if (lat === null || lng === null || address === null) return undefined
  return {
    ...(JSON.parse(address) as CatchAddress),
    position: wgs84(lat, lng),
    placeId: placeId ?? undefined,
    waterId: waterId ?? undefined,
  }
}
