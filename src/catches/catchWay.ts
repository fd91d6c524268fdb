import type { NamedPlace } from '../location/resolvePlace'

/** Leads from a photo to a published catch, and gives whether one was published. `place` is that of the first page. */
export type CatchWay = (place?: NamedPlace) => Promise<boolean>
