/*
 * Holds the look being edited and reports each change to the opener at once, before anything is
 * applied. Applying closes the page with true.
 */
import { compareStructural, observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import type { PageLife } from '../../common/PageLife'
import { askBeforeLeaving } from '../../common/popups/askBeforeLeaving'
import type { MarkerStyleProps } from '../pages'
import type { MarkerStyle } from './markerStyle'

export class MarkerStyleModel {
  look: MarkerStyle
  readonly leave: () => Promise<void>

  constructor(
    private readonly life: PageLife,
    private readonly props: MarkerStyleProps,
  ) {
    this.look = props.look
    // Compared by content, so a colour changed and then changed back counts as no change.
    this.leave = askBeforeLeaving(life, () => !compareStructural(this.look, props.look))
    makeModel<this, 'props'>(this, { props: false, leave: false, look: observableRef })
  }

  change(changes: Partial<MarkerStyle>) {
    // A new object each time, because the look is observed by reference.
    this.look = { ...this.look, ...changes }
    this.props.onChanged(this.look)
  }

  apply() {
    this.life.close(true)
  }
}
