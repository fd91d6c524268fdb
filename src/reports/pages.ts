/*
 * Declares the two report pages; their code is imported only when the loader given to `page` runs.
 */
import { page } from '../navigation/page'

/** Opened with the report's `{ id }`. */
export const analysisReportPage = page(() =>
  import('./AnalysisReportPage').then(file => file.AnalysisReportPage),
)

export const analysisHistoryPage = page(() =>
  import('./AnalysisHistoryPage').then(file => file.AnalysisHistoryPage),
)
