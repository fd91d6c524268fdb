import { ThumbsUp } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { dash } from '../common/format'
import styles from './PraiseButton.module.css'
import type { Praisable, Praises } from './praises'

interface Props {
  praises: Praises
  thing: Praisable
  onPraise: () => void
  className?: string
}

/** A thumb and how many have praised it; full once the user has, too. */
export const PraiseButton = observer(({ praises, thing, onPraise, className = '' }: Props) => (
  <button
    type="button"
    className={`${styles.praise} ${className}`}
    aria-label="点赞"
    aria-pressed={praises.has(thing)}
    onClick={onPraise}
  >
    <ThumbsUp />
    {praises.count(thing) ?? dash}
  </button>
))
