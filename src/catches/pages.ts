import { page } from '../navigation/page'

/** Opened with the catch's `{ id }`. Gives true when the catch was deleted there, so that lists drop it. */
export const catchDetailPage = page(() =>
  import('./detail/CatchDetailPage').then(file => file.CatchDetailPage),
).returns<boolean>()
