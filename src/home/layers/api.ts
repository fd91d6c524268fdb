import type { System } from '../../base/coordinates'
import { anyRecord, type LooseRecord } from '../../base/readers'
import { fetchData, fetchDone } from '../../net/answer'
import { apiGet, apiRequest } from '../../net/api'
import { forOwnServer } from '../../platform/deployment'

/** A base map as its owner writes it. */
interface OwnMapSource {
  /** Missing for a new one. */
  id?: string
  name: string
  coordinateType: System
  zoomMin: number
  zoomMax: number
  tileUrl: string
  /** The same each time that a new one is sent. */
  draftId: string
}

export const saveFisherMap = ({ draftId, ...source }: OwnMapSource) =>
  fetchDone(apiRequest('/v1/fisherMap/saveMap', { ...source, ...forOwnServer({ draftId }) }), '保存失败')

export const deleteFisherMap = (id: string) =>
  fetchDone(apiGet('/v1/fisherMap/deleteMap', { id }), '删除底图失败')

/** What the QR code of another map app tells of a map; any field may be missing. */
export const scanFisherMapCode = (content: string): Promise<LooseRecord> =>
  fetchData(apiRequest('/v1/fisherMap/scanCode', { content }), anyRecord, '二维码解析失败')
