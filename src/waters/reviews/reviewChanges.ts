import { Changes } from '../../common/loading/Changes'

/** Reviews that the user has written. */
export const reviewChanges = new Changes()
