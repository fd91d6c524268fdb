import { observableRef, reaction } from 'mobx'
import { makeModel } from '../../base/model'
import { Latest } from '../../common/loading/Latest'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import type { CaughtFish } from '../../fish/fishEntries'
import type { AttachedPhotos } from '../../media/AttachedPhotos'
import { webAddressOf } from '../../media/picture'
import { recogniseCatch } from '../api'
import { type CatchDraft, isEstimated } from './catchDrafts'

interface Form {
  draft: CatchDraft
  photos: AttachedPhotos
  change(changes: Partial<CatchDraft>): void
}

/** The species of a catch: recognised from its first photo as soon as that is up, or chosen by the user. */
export class SpeciesChoice {
  /** Species to choose from. */
  offered: readonly CaughtFish[]
  recognition: 'none' | 'running' | 'done' | 'unknown' | 'failed' = 'none'
  private readonly latest: Latest

  constructor(
    life: PageLife,
    private readonly form: Form,
  ) {
    const { fish } = form.draft
    this.offered = fish ? [fish] : []
    this.latest = new Latest(life)
    makeModel<this, 'form' | 'latest'>(this, { form: false, latest: false, offered: observableRef })
    life.onEnd(reaction(() => this.unknownPhoto, this.recognise, { fireImmediately: true }))
  }

  /** The address of the first photo while nobody has said what it shows. */
  private get unknownPhoto(): string | undefined {
    const [first] = this.form.photos.references
    return first === undefined || this.form.draft.fish ? undefined : webAddressOf(first)
  }

  /** Gives the measures that nobody has taken those of a usual fish, where they are known. */
  choose(fish: CaughtFish) {
    const { draft } = this.form
    const taken = (key: 'fishLength' | 'fishWeight') =>
      isEstimated(draft, key) ? fish[key] : (draft[key] ?? fish[key])
    this.form.change({ fish, fishLength: taken('fishLength'), fishWeight: taken('fishWeight') })
  }

  /** From all species, not from those on offer. */
  add(fish: CaughtFish) {
    this.offered = [fish, ...this.offered.filter(({ fishId }) => fishId !== fish.fishId)]
    this.choose(fish)
  }

  private recognise(photo: string | undefined) {
    if (!photo) return
    this.recognition = 'running'
    void this.latest.run(
      signal => recogniseCatch(photo, signal),
      found => this.offer(found),
      () => {
        this.recognition = 'failed'
      },
    )
  }

  /** Whatever the user has chosen meanwhile stays chosen. */
  private offer(found: CaughtFish[]) {
    const [best] = found
    this.recognition = best ? 'done' : 'unknown'
    if (!best || this.form.draft.fish) return
    this.offered = found
    this.choose(best)
    showToast('识别成功')
  }
}
