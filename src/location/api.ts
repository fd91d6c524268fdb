/*
 * Asks the server for a rough position, for the address of a point and for places by keyword, and
 * passes each answer through a reader before callers see it. Two of the calls take a signal, so
 * that an outdated question can be aborted.
 */
import { type Gcj02, latLon, readGcj02 } from '../base/coordinates'
import {
  anyRecord,
  flat,
  type LooseRecord,
  listOf,
  orElse,
  type RecordOf,
  record,
  textOrEmpty,
} from '../base/readers'
import { fetchData } from '../net/answer'
import { apiGet, apiRequest } from '../net/api'
import { loadFailedText } from '../net/userTexts'
import { placeNameFields } from './locationFix'

const readIpCoordinate = record({
  position: flat(readGcj02),
  ...placeNameFields,
})

/** Roughly where the network connection ends, in GCJ-02. */
export const fetchIpCoordinate = () => fetchData(apiGet('/v1/ipCoordinate'), readIpCoordinate, '定位失败')

/** The address answer as it came; `placeNames.ts` reads it. */
export const reverseGeocode = (position: Gcj02, signal?: AbortSignal): Promise<LooseRecord> =>
  fetchData(apiRequest('/v1/reGeo', latLon(position), { signal }), anyRecord, loadFailedText)

const foundPlace = {
  title: textOrEmpty,
  address: textOrEmpty,
  city: textOrEmpty,
  position: flat(readGcj02),
}
/**
 * Derived from the reader's fields, so that type and reading can't drift apart.
 */
export type FoundPlace = RecordOf<typeof foundPlace>

/**
 * The fallback to an empty list lets the page say that nothing was found.
 */
export const searchPlacesByKeyword = (near: Gcj02, keyword: string, signal?: AbortSignal) =>
  fetchData(
    apiRequest('/v1/searchKeyword', { ...latLon(near), keyword }, { signal }),
    orElse(listOf(record(foundPlace)), []),
    loadFailedText,
  )
