import { compareStructural, observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import type { PageLife } from '../../common/PageLife'
import { askBeforeLeaving } from '../../common/popups/askBeforeLeaving'
import { firstCharacter } from './markerPicture'
import type { MarkerStyle } from './markerStyle'

export class MarkerStyleModel {
  look: MarkerStyle
  readonly leave: () => Promise<void>

  constructor(
    private readonly life: PageLife,
    before: MarkerStyle,
  ) {
    this.look = before
    this.leave = askBeforeLeaving(life, () => !compareStructural(this.look, before))
    makeModel(this, { leave: false, look: observableRef })
  }

  change(changes: Partial<MarkerStyle>) {
    this.look = { ...this.look, ...changes }
  }

  apply() {
    this.life.close({ ...this.look, character: firstCharacter(this.look.character) })
  }
}
