/*
 * Shows the praise count and pressed state that `praises` holds for a thing, and leaves the tap to
 * `onPraise`. A count of 0 is shown; a missing one becomes the dash.
 */
import { observer } from 'mobx-react-lite'
import { ThumbButton } from '../common/controls/ThumbButton'
import { dash } from '../common/format'
import type { Praisable, Praises } from './praises'

interface Props {
  praises: Praises
  thing: Praisable
  onPraise: () => void
  className?: string
}

/** How many have praised it. */
export const PraiseButton = observer(({ praises, thing, onPraise, className = '' }: Props) => (
  <ThumbButton label="点赞" className={className} pressed={praises.has(thing)} onClick={onPraise}>
    {praises.count(thing) ?? dash}
  </ThumbButton>
))
