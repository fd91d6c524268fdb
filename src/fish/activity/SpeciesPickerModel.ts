import { observableRef } from 'mobx'
import { errorText } from '../../common/loading/LoadState'
import { Latest } from '../../common/loading/latest'
import { makeModel } from '../../common/model'
import type { PageLife } from '../../navigation/PageLife'
import { logWarning } from '../../platform/log'
import { fetchIndexFishData } from './api'
import type { FishingIndexModel } from './FishingIndexModel'
import type { FishingMethod, IndexFish } from './fishIndexData'

/** Looks through the species of any method; the page changes only when one is tapped. */
export class SpeciesPickerModel {
  type: FishingMethod
  offered: IndexFish[]
  loading = false
  /** Why nothing is offered, for the user. */
  message?: string
  private readonly latest: Latest

  constructor(
    life: PageLife,
    private readonly index: FishingIndexModel,
  ) {
    this.type = index.fishingType
    this.offered = index.fishList.value ?? []
    this.latest = new Latest(life)
    makeModel<this, 'latest' | 'index'>(this, {
      offered: observableRef,
      latest: false,
      index: false,
    })
  }

  async browse(type: FishingMethod) {
    this.type = type
    await this.load()
  }

  async load() {
    this.offered = []
    this.message = undefined
    this.loading = true
    await this.latest.run(
      signal => fetchIndexFishData(this.type, signal),
      offered => this.show(offered),
      error => {
        logWarning('获取鱼情数据失败', error)
        this.show([], errorText(error))
      },
    )
  }

  /** The species of another method is never shown as chosen. */
  isSelected({ fishId }: IndexFish): boolean {
    return this.type === this.index.fishingType && fishId === this.index.selectedFish?.fishId
  }

  choose({ fishId }: IndexFish) {
    this.index.commitFishSelection(this.type, fishId, this.offered)
  }

  private show(offered: IndexFish[], message?: string) {
    this.offered = offered
    this.message = message
    this.loading = false
  }
}
