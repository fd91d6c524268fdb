import { readGcj02 } from '../base/coordinates'
import {
  flat,
  named,
  number,
  optional,
  type RecordOf,
  record,
  text,
  wholeNumber,
  yesNo,
} from '../base/readers'
import { fromKilometresIfKnown } from '../common/units'
import type { Judged } from '../shared/sky/judgement'

/** What the answers about places of all kinds tell under the same names; each kind has some of it. */
export const commonDetail = {
  name: optional(text),
  address: optional(text),
  position: optional(flat(readGcj02)),
  distance: fromKilometresIfKnown,
  /** Missing without reviews. */
  rating: optional(number),
  followed: optional(yesNo),
  /** While it is closed for a time; only our own server tells it. */
  closure: optional(record({ from: text, until: text })),
  /** By which the server sorts reviews and corrections; mostly the kind, but lakes and rivers have one each. */
  reviewType: named('layerDictType', optional(wholeNumber)),
}

export interface CommonDetail extends RecordOf<typeof commonDetail>, Partial<Judged> {
  /** That of the whole, also when one of the pieces was opened in which the map draws a river. */
  id?: string
  /** One text that may hold several numbers. */
  phone?: string
  /** The number of reviews. */
  reviews?: number
  tags?: string[]
}
