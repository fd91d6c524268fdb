import { getTimes } from 'suncalc'

/** Instants; missing where the sun stays above or below the horizon all day. */
export interface SunTimes {
  sunrise?: Date
  sunset?: Date
}

/** Of the solar day that the moment belongs to, as seen from sea level. */
export function computeSunTimes(moment: Date, latitude: number, longitude: number): SunTimes {
  const { sunrise, sunset } = getTimes(moment, latitude, longitude)
  return { sunrise: sunrise ?? undefined, sunset: sunset ?? undefined }
}

/** @param progress share of the daylight that has passed, 0 to 1 */
export function sunlightPeriodText(progress: number | undefined): string {
  if (progress === undefined) return '日照进度未知'
  if (progress <= 0.05) return '日出前后'
  if (progress < 0.5) return '上午时段'
  return progress < 0.95 ? '下午时段' : '日落前后'
}
