/*
 * Defines the tide and moon pages, whose modules are imported on demand.
 */
import { page } from '../navigation/page'

export const tideDetailPage = page(() => import('./station/TideDetailPage').then(m => m.TideDetailPage))
export const moonPage = page(() => import('./moon/MoonPage').then(m => m.MoonPage))
