import { observableRef, reaction } from 'mobx'
import { makeModel } from '../../base/model'
import { Latest } from '../../common/loading/Latest'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { isProtected } from '../../fish/fishDetail'
import type { CaughtFish } from '../../fish/fishEntries'
import type { AttachedPhotos } from '../../media/AttachedPhotos'
import { webAddressOf } from '../../media/picture'
import { warningIn } from '../../net/errors'
import { whenNetworkReturns } from '../../net/networkReturn'
import { type RecognisedFish, recogniseCatch } from '../api'
import type { CatchDraft } from '../drafts/catchDraft'

interface Form {
  draft: CatchDraft
  photos: AttachedPhotos
  change(changes: Partial<CatchDraft>): void
}

/** The species of a catch: recognised from its first photo as soon as that is up, or chosen by the user. What isn't clear is only offered. */
export class SpeciesChoice {
  /** Species to choose from. */
  offered: readonly CaughtFish[]
  recognition: 'none' | 'running' | 'done' | 'unknown' | 'failed' = 'none'
  /** The photo may show a fish that nobody may take home, whatever its angler takes it for. */
  warning?: string
  private readonly latest: Latest

  constructor(
    life: PageLife,
    private readonly form: Form,
  ) {
    const { fish } = form.draft
    this.offered = fish ? [fish] : []
    this.latest = new Latest(life)
    makeModel<this, 'form'>(this, { form: false, offered: observableRef })
    life.onEnd(reaction(() => this.unknownPhoto, this.recognise, { fireImmediately: true }))
    life.onEnd(reaction(() => this.form.photos.references[0], this.forgetGuess))
    life.onEnd(whenNetworkReturns(this.tryAgain))
  }

  /** The address of the first photo while nobody has said what it shows. */
  private get unknownPhoto(): string | undefined {
    const [first] = this.form.photos.references
    return first === undefined || this.form.draft.fish ? undefined : webAddressOf(first)
  }

  choose(fish: CaughtFish) {
    this.form.change({ fish, isFishGuessed: false })
  }

  /** From all species, not from those on offer. */
  add(fish: CaughtFish) {
    this.offered = [fish, ...this.offered.filter(({ fishId }) => fishId !== fish.fishId)]
    this.choose(fish)
  }

  /** What was recognised on a photo goes when that photo is taken off. */
  private forgetGuess(_: string | undefined, recognised: string | undefined) {
    const { fish, isFishGuessed } = this.form.draft
    if (recognised === undefined || (fish && !isFishGuessed)) return
    this.offered = []
    if (fish) this.form.change({ fish: undefined, isFishGuessed: false })
  }

  private tryAgain() {
    if (this.recognition === 'failed') this.recognise(this.unknownPhoto)
  }

  private recognise(photo: string | undefined) {
    if (!photo) {
      this.latest.cancel()
      this.recognition = 'none'
      return
    }
    this.recognition = 'running'
    this.warning = undefined
    void this.latest.run(
      signal => recogniseCatch(photo, signal),
      found => this.offer(found),
      error => {
        this.warning = warningIn(error)
        this.recognition = this.warning ? 'unknown' : 'failed'
      },
    )
  }

  /** Whatever the user has chosen meanwhile stays chosen. */
  private offer(found: RecognisedFish[]) {
    const [best] = found
    this.recognition = best ? 'done' : 'unknown'
    if (!best || this.form.draft.fish) return
    this.offered = found.map(({ fish }) => fish)
    if (!(best.isClear ?? !isProtected(best.fish))) return
    this.form.change({ fish: best.fish, isFishGuessed: true })
    showToast('识别成功')
  }
}
