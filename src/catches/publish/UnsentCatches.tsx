import { Trash2 } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { formatDay } from '../../common/days'
import { PictureTile } from '../../media/PictureTile'
import type { CatchWay } from '../catchWay'
import { askToRemove, removalOf } from '../drafts/askToRemove'
import { type CatchDraft, isBeingChanged, isWaiting } from '../drafts/catchDraft'
import { formDrafts, isFinished, quickCards } from '../drafts/catchDrafts'
import { goOnWith, goOnWithCards } from './newCatch'
import styles from './UnsentCatches.module.css'

interface UnsentCatchesProps {
  className?: string
  onChoose: (way: CatchWay) => void
}

/** What lies on this phone only: catches that wait for a network, that were refused, or are not filled in yet. */
export const UnsentCatches = observer(({ className = '', onChoose }: UnsentCatchesProps) => {
  const drafts = formDrafts()
  const cards = quickCards().filter(card => !isFinished(card))
  if (drafts.length + cards.length === 0) return null
  return (
    <section className={`${styles.unsent} ${className}`}>
      <h2>未发布的渔获</h2>
      {cards.length > 0 && (
        <Unsent
          photo={cards[0]?.photos[0]}
          title={`快速记录 ${cards.length}条`}
          state={stateOfCards(cards)}
          onOpen={() => onChoose(goOnWithCards)}
        />
      )}
      {drafts.map(draft => (
        <Unsent
          key={draft.id}
          photo={draft.photos[0]}
          title={draft.fish?.fishName ?? '未选择鱼种'}
          state={stateOf(draft)}
          isRefused={draft.why !== undefined}
          time={draft.fishTime}
          onOpen={() => onChoose(goOnWith(draft.id))}
          removal={removalOf(draft)}
          onRemove={() => askToRemove(draft)}
        />
      ))}
    </section>
  )
})

interface UnsentProps {
  photo?: string
  title: string
  state: string
  isRefused?: boolean
  /** Milliseconds. */
  time?: number
  onOpen: () => void
  /** The name of what `onRemove` does. */
  removal?: string
  onRemove?: () => void
}

const Unsent = ({ photo, title, state, isRefused, time, onOpen, removal, onRemove }: UnsentProps) => (
  <div className={styles.row}>
    <span className={styles.photo}>
      {photo && <PictureTile picture={photo} label="继续填写" onClick={onOpen} />}
    </span>
    <button type="button" className={styles.words} onClick={onOpen}>
      <b>{title}</b>
      <small className={isRefused ? styles.refused : ''}>{state}</small>
      {time !== undefined && <small>{formatDay(new Date(time), 'MM-dd HH:mm')}</small>}
    </button>
    {onRemove && (
      <button type="button" className={styles.remove} aria-label={removal} onClick={onRemove}>
        <Trash2 />
      </button>
    )}
  </div>
)

/** Those that wait for a network need nothing more of the user. */
function stateOfCards(cards: readonly CatchDraft[]) {
  const waiting = cards.filter(isWaiting).length
  if (waiting === cards.length) return '等待自动入护，有网络时自动发出'
  return waiting > 0 ? `${cards.length - waiting}条还未入护，${waiting}条等待自动入护` : '还未入护，点此继续'
}

const isEdit = ({ catchId }: CatchDraft) => catchId !== undefined

function stateOf(draft: CatchDraft) {
  const { why, handedOver } = draft
  const also = isBeingChanged(draft) ? '；之后的修改未保存' : ''
  if (handedOver) return `${isEdit(draft) ? '修改' : ''}等待发布，有网络时自动发出${also}`
  return why ?? (isEdit(draft) ? '修改未保存，点此继续' : '草稿，点此继续填写')
}
