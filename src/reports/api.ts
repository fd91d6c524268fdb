/*
 * Asks the server for single reports and for pages of the report list, through one `KeptQuestion`
 * each, keyed by report id or page number.
 */
import { text, wholeNumber } from '../base/readers'
import { KeptQuestion } from '../common/loading/KeptQuestion'
import { apiGet } from '../net/api'
import { readAnalysisPage, readAnalysisReport } from './analysisReport'

const reports = new KeptQuestion('analysis', text, readAnalysisReport, 20)

export const fetchAnalysisReport = (id: string, signal: AbortSignal) =>
  reports.ask(id, apiGet('/v1/ai/getWeatherIndexReport', { id }, { signal }), '获取报告详情失败')

/**
 * Handed out without its object, so `known` must work without being called on `reports`.
 */
export const findLastReport = reports.known

const pages = new KeptQuestion('analyses', wholeNumber, readAnalysisPage, 5)

/** Newest first. */
export const fetchAnalysisPage = (currentPage: number, signal: AbortSignal) =>
  pages.ask(currentPage, apiGet('/v1/ai/weatherIndexReportPage', { currentPage }, { signal }), '加载失败')

export const findLastAnalysisPage = pages.known
