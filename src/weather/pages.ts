import { page } from '../navigation/page'

/** Opened with `{ place }`, or without one for where the user is. */
export const weatherPage = page(() => import('./forecast/WeatherPage').then(file => file.WeatherPage))

/** Opened with the report's `{ id }`. */
export const analysisReportPage = page(() =>
  import('./reports/AnalysisReportPage').then(file => file.AnalysisReportPage),
)

export const analysisHistoryPage = page(() =>
  import('./reports/AnalysisHistoryPage').then(file => file.AnalysisHistoryPage),
)
