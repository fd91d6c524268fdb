import { page } from '../navigation/stack'

export const compassPage = page(() => import('./CompassPage').then(m => m.CompassPage))
