import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import type { CaughtFish } from '../../fish/fishEntries'
import { webAddressOf } from '../../media/picture'
import { type RecognisedFish, recogniseCatch } from '../api'
import type { CatchDraft } from '../drafts/catchDraft'
import { catchDrafts, changeDraft } from '../drafts/catchDrafts'
import type { Measure } from '../drafts/MeasureSheet'

/** Changes a card that is ready, in one sheet for each thing. */
export class CardEditor {
  sheet?: 'fish' | 'note' | Measure
  private id = ''
  /** What the card's photo may show, by its address. */
  readonly seen: LoadState<RecognisedFish[], string>

  constructor(life: PageLife) {
    const look = (signal: AbortSignal, photo: string) => recogniseCatch(photo, signal)
    this.seen = new LoadState<RecognisedFish[], string>(life, look, { subject: undefined })
    makeModel(this)
  }

  /** That of the sheet which is open or was open last. */
  get card(): CatchDraft | undefined {
    return catchDrafts.get(this.id)
  }

  open({ id, photos: [photo = ''] }: CatchDraft, sheet: CardEditor['sheet']) {
    this.id = id
    this.sheet = sheet
    if (sheet === 'fish') void this.seen.turnTo(webAddressOf(photo))
  }

  close() {
    this.sheet = undefined
  }

  chooseFish(fish: CaughtFish) {
    if (this.card) void changeDraft(this.card, { fish, isFishGuessed: false })
  }

  write(content: string) {
    if (this.card) void changeDraft(this.card, { content })
  }
}
