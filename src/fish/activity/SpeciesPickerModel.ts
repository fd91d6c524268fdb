import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { fetchIndexFishData, findLastIndexFish } from './api'
import type { FishingIndexModel } from './FishingIndexModel'
import type { FishingMethod, IndexFish } from './fishIndexData'

/** Looks through the species of any method; the page changes only when one is tapped. */
export class SpeciesPickerModel {
  readonly offered: LoadState<IndexFish[], FishingMethod>

  constructor(
    life: PageLife,
    private readonly index: FishingIndexModel,
  ) {
    this.offered = new LoadState<IndexFish[], FishingMethod>(life, fetchIndexFishData, {
      subject: undefined,
      known: findLastIndexFish,
    })
    const { value, subject } = index.fishList
    if (value) this.offered.show(value, subject)
  }

  /** The species of another method is never shown as chosen. */
  isSelected({ fishId }: IndexFish): boolean {
    return this.offered.subject === this.index.fishingType && fishId === this.index.selectedFish?.fishId
  }

  choose({ fishId }: IndexFish) {
    const { subject, value } = this.offered
    if (subject && value) this.index.commitFishSelection(subject, fishId, value)
  }
}
