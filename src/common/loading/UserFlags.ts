import { runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { isUnreached, toApiException } from '../../net/errors'
import { whenUserChanges } from '../../store/session'
import { doubleTapTime } from '../popups/doubleTap'

/** Tells the order in which questions went out and taps were answered. */
type Moment = number

/**
 * Yes or no for each thing of one kind, as the user has set it, such as the places that he follows. All pages share it;
 * every answer fills it, and the end of the login empties it.
 */
export class UserFlags {
  private readonly known = new Map<string, boolean>()
  private readonly changed = new Map<string, Moment>()
  private readonly changing = new Set<string>()
  /** Their last change went out, and no answer came back. */
  private readonly inDoubt = new Set<string>()
  /** When the user tapped what was changed last. */
  private tapped = { id: '', time: 0 }
  /** A whole list was read: what is not in it is not marked. */
  private complete = false
  private moment: Moment = 0
  private emptied: Moment = 0

  constructor() {
    makeModel<this, 'changed' | 'moment' | 'emptied' | 'tapped'>(this, {
      changed: false,
      moment: false,
      emptied: false,
      tapped: false,
    })
    whenUserChanges(this.empty)
  }

  /** Missing while nobody has told. */
  has(id: string): boolean | undefined {
    return this.known.get(id) ?? (this.complete ? false : undefined)
  }

  /** Whether what `has` says still holds for certain. */
  isCertain(id: string): boolean {
    return this.has(id) !== undefined && !this.inDoubt.has(id)
  }

  isChanging(id: string): boolean {
    return this.changing.has(id)
  }

  /** A tap now belongs to the one that has changed it. */
  isJustChanged(id: string): boolean {
    return this.tapped.id === id && performance.now() - this.tapped.time < doubleTapTime
  }

  /** To be called before each question whose answer is given to `learn` or `learnAll`. */
  asking(): Moment {
    return ++this.moment
  }

  /** An answer to a question older than the user's last tap tells nothing. */
  learn(asked: Moment, id: string, marked: boolean) {
    if (asked <= Math.max(this.emptied, this.changed.get(id) ?? 0)) return
    this.known.set(id, marked)
    this.inDoubt.delete(id)
  }

  learnAll(asked: Moment, marked: readonly string[]) {
    if (asked <= this.emptied) return
    for (const id of [...this.known.keys(), ...this.inDoubt]) this.learn(asked, id, false)
    for (const id of marked) this.learn(asked, id, true)
    this.complete = true
  }

  /**
   * Takes no second tap until the first is answered, and none that comes so soon that it would undo what a double tap
   * has just done. `send` gives what holds afterwards.
   */
  async change(id: string, send: () => Promise<boolean>): Promise<void> {
    const time = performance.now()
    if (this.changing.has(id) || this.isJustChanged(id)) return
    const { emptied } = this
    const note = (outcome: () => void) =>
      runInAction(() => {
        if (emptied !== this.emptied) return
        this.changed.set(id, ++this.moment)
        outcome()
      })
    this.changing.add(id)
    try {
      const marked = await send()
      note(() => {
        this.known.set(id, marked)
        this.inDoubt.delete(id)
        this.tapped = { id, time }
      })
    } catch (error) {
      if (isUnreached(toApiException(error))) note(() => this.inDoubt.add(id))
      throw error
    } finally {
      runInAction(() => this.changing.delete(id))
    }
  }

  private empty() {
    this.known.clear()
    this.changed.clear()
    this.inDoubt.clear()
    this.complete = false
    this.tapped = { id: '', time: 0 }
    this.emptied = ++this.moment
  }
}
