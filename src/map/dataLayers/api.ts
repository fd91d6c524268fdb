/*
 * One question object serves every call, so the answer to an earlier one can stand in when a later
 * one gets none.
 */
import { orLast, PlainQuestion } from '../../common/loading/PlainQuestion'
import { apiGet } from '../../net/api'
import { type LayerCategory, readLayerCategories } from './layerCategory'

const categories = new PlainQuestion('layerCategories', readLayerCategories)

/** Without a network, those of the last answer. */
export function fetchLayerCategories(signal?: AbortSignal): Promise<LayerCategory[]> {
  const call = apiGet('/v2/water/mapLayerDict', {}, { signal })
  return orLast(categories.ask(call, '加载图层失败'), categories.known)
}
