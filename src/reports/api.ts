import { fetchData } from '../net/answer'
import { apiGet } from '../net/api'
import { readAnalysisPage, readAnalysisReport } from './analysisReport'

export const fetchAnalysisReport = (id: string, signal: AbortSignal) =>
  fetchData(
    apiGet('/v1/ai/getWeatherIndexReport', { id }, { signal }),
    readAnalysisReport,
    '获取报告详情失败',
  )

/** Newest first. */
export const fetchAnalysisPage = (currentPage: number, signal: AbortSignal) =>
  fetchData(
    apiGet('/v1/ai/weatherIndexReportPage', { currentPage }, { signal }),
    readAnalysisPage,
    '加载失败',
  )
