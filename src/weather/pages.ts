import { page } from '../navigation/page'

/** Opened with `{ place }`, or without one for where the user is. */
export const weatherPage = page(() => import('./forecast/WeatherPage').then(file => file.WeatherPage))
