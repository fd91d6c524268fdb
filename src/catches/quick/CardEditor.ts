import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { tellUnsaved } from '../../common/popups/attempt'
import type { CaughtFish } from '../../fish/fishEntries'
import { weightAt } from '../../fish/usualSize'
import { locationPrivacyPage } from '../../location/pages'
import { push } from '../../navigation/stack'
import { fetchKnownSpecies, type KnownSpecies } from './api'
import { isReady, placeNamesOf, type QuickCatch } from './quickCatch'
import { quickCatches } from './quickCatches'

type Sheet = 'fish' | 'length' | 'weight' | 'note'

/** Changes a card that is ready, in one sheet for each thing. */
export class CardEditor {
  sheet?: Sheet
  private hash = ''
  /** Offered before any search, by the city of the card. */
  readonly species: LoadState<KnownSpecies, string>

  constructor(life: PageLife) {
    this.species = new LoadState<KnownSpecies, string>(
      life,
      (signal, cityCode) => fetchKnownSpecies(cityCode, signal),
      {
        subject: undefined,
      },
    )
    makeModel(this)
  }

  /** That of the sheet which is open or was open last. */
  get card(): QuickCatch | undefined {
    return quickCatches.get(this.hash)
  }

  open(card: QuickCatch, sheet: Sheet) {
    if (!isReady(card)) return
    this.hash = card.hash
    this.sheet = sheet
    if (sheet === 'fish') void this.species.turnTo(card.cityCode ?? '')
  }

  close() {
    this.sheet = undefined
  }

  /** The measures are estimates for the species, unless the user has set them. */
  chooseFish({ fishId, fishName, fishImage, protectedAnimal, ...sizes }: CaughtFish) {
    const { card } = this
    if (!card) return
    this.change(card, {
      fishId,
      fishName,
      fishImage,
      protectedAnimal,
      fishLength: card.fishLengthEs ? sizes.fishLength : card.fishLength,
      fishWeight: card.fishWeightEs ? sizes.fishWeight : card.fishWeight,
      maxFishLength: sizes.maximumLength,
      maximumWeight: sizes.maximumWeight,
    })
  }

  /** A weight that is only estimated follows the length. */
  setLength(fishLength: number) {
    const { card } = this
    if (!card) return
    const { fishWeight, fishWeightEs } = card
    this.change(card, {
      fishLength,
      fishLengthEs: false,
      fishWeight: fishWeightEs ? weightAt(fishLength, card) : fishWeight,
    })
  }

  setWeight(fishWeight: number) {
    if (this.card) this.change(this.card, { fishWeight, fishWeightEs: false })
  }

  setNote(content: string) {
    if (this.card) this.change(this.card, { content: content.trim() || undefined })
    this.close()
  }

  async choosePlace(card: QuickCatch) {
    if (!isReady(card)) return
    const place = await push(locationPrivacyPage, {
      source: 'chatCreate',
      position: card.position,
      address: card.address,
      showLocation: card.addressOpen === 1,
      time: card.fishTime && card.fishTime * 1000,
    })
    const present = quickCatches.get(card.hash)
    if (!place || !present) return
    const { position, showLocation } = place
    // Names of the former place would be wrong for this one.
    this.change(present, {
      position,
      addressOpen: showLocation ? 1 : 0,
      ...placeNamesOf(place),
    })
  }

  private change(card: QuickCatch, changes: Partial<QuickCatch>) {
    if (isReady(card)) quickCatches.put({ ...card, ...changes }).catch(tellUnsaved)
  }
}
