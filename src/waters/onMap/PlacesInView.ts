import { compareStructural, observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import { logWarning } from '../../platform/log'
import type { AskedRegion, KnownPlaces } from './KeptRegions'

/** Milliseconds after which the map shows what the phone knows, until the answer comes. */
const patience = 1000

/** Places of one kind in the region that the map shows. */
export class PlacesInView<T> {
  all: readonly T[] = []
  /** The phone told them in place of the server, and doesn't know the whole region. */
  areMissing = false
  private recalled?: AskedRegion

  /** @param recall finds what the phone has kept */
  constructor(private readonly recall: (region: AskedRegion) => Promise<KnownPlaces<T> | undefined>) {
    makeModel<this, 'recall' | 'recalled'>(this, { recall: false, recalled: false, all: observableRef })
  }

  /** Fails with the question, so that it is asked again. */
  async refresh(region: AskedRegion, question: Promise<readonly T[]>, signal: AbortSignal) {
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

  private async showKnown(region: AskedRegion, isWanted: () => boolean) {
    if (compareStructural(region, this.recalled)) return
    try {
      const known = await this.recall(region)
      if (isWanted()) this.show(known?.places ?? this.all, !known?.areAll, region)
    } catch (error) {
      logWarning('读取地图上次的地点失败', error)
    }
  }

  private show(places: readonly T[], areMissing = false, recalled?: AskedRegion) {
    this.all = places
    this.areMissing = areMissing
    this.recalled = recalled
  }
}
