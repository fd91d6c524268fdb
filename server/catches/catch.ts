import { type Wgs84, wgs84 } from '../../src/base/coordinates'
import { type CatchFields, readKept } from '../../src/shared/catchFields'

export interface Catch extends CatchFields {
  id: number
  userId: number
  speciesId: string
  /** Milliseconds, as is the next. */
  fishTime: number
  createdAt: number
  /** Addresses on the image host. */
  photos: string[]
  city: string
  /** Missing where it is hidden from whoever asks. */
  place?: CatchPlace
  /** Others see it: its angler wants that, and nothing speaks against it, such as a protected species. */
  isPublic: boolean
  praiseCount: number
  commentCount: number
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
}

/** In the column `about`, beside what the table of fields keeps there. */
export interface StoredAbout {
  pictures: string[]
  /** Missing where nobody has said which fish it is but the photo. */
  isRecognised?: boolean
  isSharingWished: boolean
}

/** As it is stored: `about` and `address` are JSON. */
export interface CatchRow
  extends Pick<Catch, 'id' | 'userId' | 'speciesId' | 'createdAt' | 'city' | 'praiseCount' | 'commentCount'> {
  caughtAt: number
  weight?: number
  isShared: boolean
  isPlaceHidden: boolean
  about: string
  lat?: number
  lng?: number
  placeId?: number
  waterId?: number
  address?: string
}

export function readCatch({ about, lat, lng, placeId, waterId, address, ...row }: CatchRow): Catch {
  const { caughtAt, weight, isShared: isPublic, isPlaceHidden, ...others } = row
  const told = JSON.parse(about) as StoredAbout
  const there = address === undefined ? undefined : (JSON.parse(address) as CatchAddress)
  return {
    ...others,
    ...readKept({ about: told, address: there }),
    fishTime: caughtAt,
    fishWeight: weight,
    photos: told.pictures,
    isFishGuessed: told.isRecognised ?? true,
    showLocation: !isPlaceHidden,
    isPublic,
    isShared: told.isSharingWished,
    place:
      lat === undefined || lng === undefined || !there
        ? undefined
        : { ...there, position: wgs84(lat, lng), placeId, waterId },
  }
}
