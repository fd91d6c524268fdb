import { type Gcj02, gcj02 } from '../base/coordinates'
import {
  anyRecord,
  type LooseRecord,
  listOf,
  map,
  named,
  number,
  orElse,
  record,
  textOrEmpty,
} from '../base/readers'
import { fetchData } from '../net/answer'
import { apiGet, apiRequest } from '../net/api'
import { loadFailedText } from '../net/userTexts'
import { placeNameFields } from './locationFix'

const readIpCoordinate = record({
  lat: number,
  lng: named(['lon', 'lng'], number),
  ...placeNameFields,
})

/** Roughly where the network connection ends, in GCJ-02. */
export const fetchIpCoordinate = () => fetchData(apiGet('/v1/ipCoordinate'), readIpCoordinate, '定位失败')

/** The address answer as it came; `placeNames.ts` reads it. */
export const reverseGeocode = ({ lat, lng }: Gcj02, signal?: AbortSignal): Promise<LooseRecord> =>
  fetchData(apiRequest('/v1/reGeo', { lat, lon: lng }, { signal }), anyRecord, loadFailedText)

export interface FoundPlace {
  title: string
  address: string
  city: string
  position: Gcj02
}

const readFoundPlace = map(
  record({
    title: textOrEmpty,
    address: textOrEmpty,
    city: textOrEmpty,
    lat: number,
    lng: named(['lon', 'lng'], number),
  }),
  ({ lat, lng, ...names }): FoundPlace => ({ ...names, position: gcj02(lat, lng) }),
)

export const searchPlacesByKeyword = (near: Gcj02, keyword: string, signal?: AbortSignal) =>
  fetchData(
    apiRequest('/v1/searchKeyword', { lat: near.lat, lon: near.lng, keyword }, { signal }),
    orElse(listOf(readFoundPlace), []),
    loadFailedText,
  )
