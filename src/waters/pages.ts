import { page } from '../navigation/stack'

export const placeDetailPage = page(() => import('./place/PlaceDetailPage').then(m => m.PlaceDetailPage))
