import { ChangeCounter } from '../common/loading/ChangeCounter'

/** Catches that the user has published, edited, deleted or commented on. */
export const catchChanges = new ChangeCounter()
