import { LoadState } from '../common/loading/LoadState'
import { makeModel } from '../common/model'
import type { PageLife } from '../navigation/PageLife'
import { searchFishByKeyword, searchLastDictionary } from './api'
import type { FishDictEntry } from './fishEntries'

const typingPause = 500

/** Finds species by name. */
export class FishSearch {
  /** What the field holds. */
  text = ''
  /** Rests while nothing is searched for. */
  readonly found: LoadState<FishDictEntry[], string>
  private timer?: ReturnType<typeof setTimeout>

  constructor(life: PageLife) {
    this.found = new LoadState<FishDictEntry[], string>(
      life,
      (signal, keyword) => searchFishByKeyword(keyword, signal),
      { subject: undefined, known: searchLastDictionary },
    )
    life.onEnd(() => clearTimeout(this.timer))
    makeModel<this, 'timer'>(this, { found: false, timer: false })
  }

  /** Searches only when asked to. An emptied field ends the search. */
  setText(text: string) {
    this.text = text
    if (text === '') this.end()
  }

  /** Searches once the user pauses. */
  type(text: string) {
    this.text = text
    clearTimeout(this.timer)
    if (isEnough(text.trim())) this.timer = setTimeout(() => this.submit(), typingPause)
    else this.end()
  }

  submit() {
    clearTimeout(this.timer)
    void this.found.turnTo(this.text.trim() || undefined)
  }

  /** Leaves the text, for another try. */
  end() {
    clearTimeout(this.timer)
    void this.found.turnTo(undefined)
  }
}

/** 鲤 says something, a single letter nothing. */
const isEnough = (text: string) => text.length > 1 || /\p{Script=Han}/u.test(text)
