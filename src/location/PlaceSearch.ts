import { observableRef } from 'mobx'
import type { Gcj02 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { Latest } from '../common/loading/Latest'
import { TypingPause } from '../common/loading/TypingPause'
import type { PageLife } from '../common/PageLife'
import { type FoundPlace, searchPlacesByKeyword } from './api'

/** Finds places by name around a position while the user types. */
export class PlaceSearch {
  /** What the field holds; missing while the search is closed. */
  text?: string = undefined
  results: FoundPlace[] = []
  private readonly latest: Latest
  private readonly pause: TypingPause

  constructor(
    life: PageLife,
    private readonly around: () => Gcj02 | undefined,
  ) {
    this.latest = new Latest(life)
    this.pause = new TypingPause(life)
    makeModel<this, 'around'>(this, { results: observableRef, around: false })
  }

  open() {
    this.text = ''
  }

  close() {
    this.onSearchTextChanged('')
    this.text = undefined
  }

  onSearchTextChanged(text: string) {
    this.text = text
    this.pause.cancel()
    this.latest.cancel()
    if (text === '') this.results = []
    else this.pause.before(() => this.searchNearbyKeyword(text))
  }

  private searchNearbyKeyword(keyword: string) {
    const position = this.around()
    if (!position) return
    void this.latest.run(
      signal => searchPlacesByKeyword(position, keyword, signal),
      results => this.show(results),
      () => this.show([]),
    )
  }

  private show(results: FoundPlace[]) {
    this.results = results
  }
}
