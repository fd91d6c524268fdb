import type { NamedPlace } from '../location/resolvePlace'

/** From a photo to a published catch; gives whether it came so far. `place` is that of the page where it began. */
export type CatchWay = (place?: NamedPlace) => Promise<boolean>
