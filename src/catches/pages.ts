import type { SheetProps } from '../common/popups/CalledSheet'
import { type PageHandle, page } from '../navigation/page'
import type { CatchWay } from './catchWay'

/** Opened with the catch's `{ id }`. */
export const catchDetailPage = page(() =>
  import('./detail/CatchDetailPage').then(file => file.CatchDetailPage),
)

export const myCatchPage = page(() => import('./mine/MyCatchPage').then(file => file.MyCatchPage))

/** The user's own catches; `RecordFilter` says which. */
export const catchRecordsPage = page(() =>
  import('./records/CatchRecordsPage').then(file => file.CatchRecordsPage),
)

export const catchFootprintsPage = page(() =>
  import('./records/CatchFootprintsPage').then(file => file.CatchFootprintsPage),
)

/**
 * Several photos at once, each of which becomes a catch; opened with `{ photos }`, or without any for the cards that
 * are still open. Gives whether a catch was saved.
 */
export const quickCatchRecordPage = page(() =>
  import('./quick/QuickCatchRecordPage').then(file => file.QuickCatchRecordPage),
).returns<boolean>()

/**
 * A catch that is filled in: opened with `{ catchId }` to edit a published one, with `{ draftId }` to go on with a
 * draft. Gives whether it was published.
 */
export const catchPublishPage = page(() =>
  import('./publish/CatchPublishPage').then(file => file.CatchPublishPage),
).returns<boolean>()

/** With this every catch begins; see `recordCatch`. */
export const catchPhotoSourceSheet: PageHandle<SheetProps<CatchWay>> = page(() =>
  import('./CatchPhotoSourceSheet').then(file => file.CatchPhotoSourceSheet),
)
