import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { text } from '../../common/values'
import { apiGet } from '../../net/api'
import { type LayerCategory, readLayerCategories } from './layerCategory'

const all = 'all'
const categories = new KeptQuestion('layerCategories', text, readLayerCategories, 1)

/** Without a network those that the phone heard of last. */
export async function fetchLayerCategories(signal?: AbortSignal): Promise<LayerCategory[]> {
  try {
    return await categories.ask(all, apiGet('/v2/water/mapLayerDict', {}, { signal }), '加载图层失败')
  } catch (error) {
    const last = await categories.known(all)
    if (!last) throw error
    return last.value
  }
}
