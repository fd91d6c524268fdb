import { observable, runInAction } from 'mobx'
import { errorText } from '../common/loading/LoadState'
import { UserFlags } from '../common/loading/UserFlags'
import { showToast } from '../common/popups/toast'
import { requireSignIn } from '../navigation/requireSignIn'

/** What the server told of a thing. */
interface Told {
  /** By this user. */
  marked?: boolean
  /** By so many users, himself included. */
  count?: number
}

/** What the user flags with a tap, such as the anglers that he follows: the same on all pages that show them. */
export class Toggle<T extends { id: string }> {
  private readonly flags = new UserFlags()
  /** What the server has yet to confirm. */
  private readonly wanted = observable.map<string, boolean>()

  constructor(private readonly toldOf: (thing: T) => Told) {}

  /** Call it before asking the server for such things, and call the function that it gives with the answer. */
  asking() {
    const asked = this.flags.asking()
    return (answered: readonly T[]) => {
      for (const thing of answered) {
        const { marked } = this.toldOf(thing)
        if (marked !== undefined) this.flags.learn(asked, thing.id, marked)
      }
    }
  }

  /** Changes at once with the user's tap. */
  has(thing: T): boolean {
    return this.wanted.get(thing.id) ?? this.flags.has(thing.id) ?? this.toldOf(thing).marked ?? false
  }

  isJustMarked({ id }: T): boolean {
    return this.flags.isJustChanged(id)
  }

  /** How many have marked it; the user's own mark counts as it is now, also if the answer is older. */
  count(thing: T): number | undefined {
    const { marked = false, count } = this.toldOf(thing)
    return count === undefined ? undefined : Math.max(0, count + Number(this.has(thing)) - Number(marked))
  }

  /** Takes no second tap until the first is answered. `send` gives the text that the user reads then. */
  async turn(thing: T, send: (wanted: boolean) => Promise<string>) {
    const { id } = thing
    const wanted = !this.has(thing)
    if (!(await requireSignIn()) || this.wanted.has(id)) return
    runInAction(() => this.wanted.set(id, wanted))
    try {
      await this.flags.change(id, async () => {
        showToast(await send(wanted))
        return wanted
      })
    } catch (error) {
      showToast(errorText(error, '操作失败'))
    } finally {
      runInAction(() => this.wanted.delete(id))
    }
  }
}
