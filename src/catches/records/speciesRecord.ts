import { named, number, optional, type RecordOf, record, wholeNumber, yesNo } from '../../base/readers'
import { catchTime } from '../../caught/catchTime'
import { picture } from '../../common/imageUrl'

const speciesRecord = {
  image: optional(picture),
  /** When the user caught the first; missing as long as there is none. */
  firstCatch: named('fishTime', optional(catchTime)),
  catchCount: named('fishNum', optional(wholeNumber)),
  /** Kilograms of all together. */
  totalWeight: named('fishWeight', optional(number)),
  isWeightEstimated: named('fishWeightEs', optional(yesNo)),
  releaseCount: named('fishReleaseNum', optional(wholeNumber)),
}

/** What the user has caught of one species. */
export type SpeciesRecord = RecordOf<typeof speciesRecord>
export const readSpeciesRecord = record(speciesRecord)
