import { observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import type { MapRegion } from '../../map/mapReports'
import { logWarning } from '../../platform/log'
import type { KnownPlaces } from './KeptRegions'

/** Milliseconds after which the map shows what the phone knows, until the answer comes. */
const patience = 1000

/** Places of one kind in the region that the map shows. */
export class PlacesInView<T> {
  all: readonly T[] = []
  /** The phone told them in place of the server, and doesn't know the whole region. */
  areMissing = false
  private recalled?: MapRegion

  /** @param recall finds what the phone has kept */
  constructor(private readonly recall: (region: MapRegion) => Promise<KnownPlaces<T> | undefined>) {
    makeModel<this, 'recall' | 'recalled'>(this, { recall: false, recalled: false, all: observableRef })
  }

  /** Fails with the question, so that it is asked again. */
  async refresh(region: MapRegion, question: Promise<readonly T[]>, signal: AbortSignal) {
    let isAnswered = false
    const isWanted = () => !isAnswered && !signal.aborted
    const timer = setTimeout(this.showKnown, patience, region, isWanted)
    try {
      const places = await question
      isAnswered = true
      if (!signal.aborted) this.show(places)
    } catch (error) {
      await this.showKnown(region, isWanted)
      throw error
    } finally {
      clearTimeout(timer)
    }
  }

  private async showKnown(region: MapRegion, isWanted: () => boolean) {
    if (region === this.recalled) return
    try {
      const known = await this.recall(region)
      if (isWanted()) this.show(known?.places ?? this.all, !known?.areAll, region)
    } catch (error) {
      logWarning('读取地图上次的地点失败', error)
    }
  }

  private show(places: readonly T[], areMissing = false, recalled?: MapRegion) {
    this.all = places
    this.areMissing = areMissing
    this.recalled = recalled
  }
}
