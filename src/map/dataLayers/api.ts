import { fetchData } from '../../net/answer'
import { apiGet } from '../../net/api'
import { type LayerCategory, readLayerCategories } from './layerCategory'

export const fetchLayerCategories = (signal?: AbortSignal): Promise<LayerCategory[]> =>
  fetchData(apiGet('/v2/water/mapLayerDict', {}, { signal }), readLayerCategories, '加载图层失败')
