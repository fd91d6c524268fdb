import { Changes } from '../common/loading/Changes'

/** Catches that the user has published, edited, deleted or commented on. */
export const catchChanges = new Changes()
