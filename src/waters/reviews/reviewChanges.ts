import { ChangeCounter } from '../../common/loading/ChangeCounter'

/** Reviews that the user has written. */
export const reviewChanges = new ChangeCounter()
