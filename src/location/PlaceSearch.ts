/*
 * Holds the text of a place search and loads the matches for it. Each change of the text cancels
 * the waiting search and sets up a new one, which asks for the keyword around the position known
 * by then. Emptying the text puts the results to rest.
 */
import type { Gcj02 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { LoadState } from '../common/loading/LoadState'
import { TypingPause } from '../common/loading/TypingPause'
import type { PageLife } from '../common/PageLife'
import { type FoundPlace, searchPlacesByKeyword } from './api'

interface Question {
  keyword: string
  around: Gcj02
}

/** Finds places by name around a position while the user types. */
export class PlaceSearch {
  /** What the field holds; missing while the search is closed. */
  text?: string = undefined
  /** Rests while nothing is searched for. */
  readonly found: LoadState<FoundPlace[], Question>
  private readonly pause: TypingPause

  /**
   * The position comes from a function because the map's place may change while the search exists.
   */
  constructor(
    life: PageLife,
    private readonly around: () => Gcj02 | undefined,
  ) {
    this.found = new LoadState<FoundPlace[], Question>(
      life,
      (signal, { around, keyword }) => searchPlacesByKeyword(around, keyword, signal),
      { subject: undefined },
    )
    this.pause = new TypingPause(life)
    makeModel<this, 'around'>(this, { around: false })
  }

  open() {
    this.text = ''
  }

  /**
   * The order matters: clearing the text sets it to '', which would still count as open, so
   * undefined must come last.
   */
  close() {
    this.onSearchTextChanged('')
    this.text = undefined
  }

  onSearchTextChanged(text: string) {
    this.text = text
    this.pause.cancel()
    if (text === '') void this.found.turnTo(undefined)
    else this.pause.before(() => this.searchNearbyKeyword(text))
  }

  private searchNearbyKeyword(keyword: string) {
    // Without a position no question is asked, and what was found before stays.
    const around = this.around()
    if (around) void this.found.turnTo({ keyword, around })
  }
}
