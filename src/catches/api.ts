import { fetchData } from '../net/answer'
import { apiGet } from '../net/api'
import { readCatchDetail } from './detail/catchDetail'

export const fetchCatchDetail = (id: string, signal: AbortSignal) =>
  fetchData(apiGet('/v1/catch/getCatchDetail', { id }, { signal }), readCatchDetail, '渔获详情加载失败')
