import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import type { CaughtFish } from '../../fish/fishEntries'
import { fetchKnownSpecies, type KnownSpecies } from '../drafts/cardApi'
import type { CatchDraft } from '../drafts/catchDraft'
import { catchDrafts, changeDraft } from '../drafts/catchDrafts'
import type { Measure } from '../drafts/MeasureSheet'

/** Changes a card that is ready, in one sheet for each thing. */
export class CardEditor {
  sheet?: 'fish' | 'note' | Measure
  private id = ''
  /** Offered before any search, by the city of the card. */
  readonly species: LoadState<KnownSpecies, string>

  constructor(life: PageLife) {
    const load = (signal: AbortSignal, cityCode: string) => fetchKnownSpecies(cityCode, signal)
    this.species = new LoadState<KnownSpecies, string>(life, load, { subject: undefined })
    makeModel(this)
  }

  /** That of the sheet which is open or was open last. */
  get card(): CatchDraft | undefined {
    return catchDrafts.get(this.id)
  }

  open({ id, place }: CatchDraft, sheet: CardEditor['sheet']) {
    this.id = id
    this.sheet = sheet
    if (sheet === 'fish') void this.species.turnTo(place?.cityCode ?? '')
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
