import { makeModel } from '../base/model'
import { LoadState } from '../common/loading/LoadState'
import { TypingPause } from '../common/loading/TypingPause'
import type { PageLife } from '../common/PageLife'
import { warningOfName } from '../shared/fishWarnings'
import { searchFishByKeyword, searchLastDictionary } from './api'
import type { FishDictEntry } from './fishEntries'

/** Finds species by name. */
export class FishSearch {
  /** What the field holds. */
  text = ''
  /** Rests while nothing is searched for. */
  readonly found: LoadState<FishDictEntry[], string>
  private readonly pause: TypingPause

  /** Stands first as soon as the name is typed: nobody has to search for it. */
  get warning(): string | undefined {
    return warningOfName(this.text.trim())
  }

  constructor(life: PageLife) {
    this.found = new LoadState<FishDictEntry[], string>(
      life,
      (signal, keyword) => searchFishByKeyword(keyword, signal),
      { subject: undefined, known: searchLastDictionary },
    )
    this.pause = new TypingPause(life)
    makeModel(this)
  }

  /** Searches only when asked to. An emptied field ends the search. */
  setText(text: string) {
    this.text = text
    if (text === '') this.end()
  }

  /** Searches once the user pauses. */
  type(text: string) {
    this.text = text
    if (isEnough(text.trim())) this.pause.before(this.submit)
    else this.end()
  }

  submit() {
    this.pause.cancel()
    void this.found.turnTo(this.text.trim() || undefined)
  }

  /** Leaves the text, for another try. */
  end() {
    this.pause.cancel()
    void this.found.turnTo(undefined)
  }
}

/** A single Chinese character such as 鲤 is a name, a single letter is not. */
const isEnough = (text: string) => text.length > 1 || /\p{Script=Han}/u.test(text)
