/*
 * Lists unsent catches: one row for all unfinished quick cards together, then one for each form
 * draft. Every render builds the current rows and merges them into a map that outlives the render,
 * so rows that have dropped out can still be drawn in their old place. Opening a row clears that
 * memory and tells the caller which way to go on.
 */
import { Trash2 } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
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

/**
 * What lies on this phone only: catches that wait for a network, that were refused, or are not filled in yet. One that
 * goes out meanwhile keeps its place: else the next one would come under the finger that is about to tap.
 */
export const UnsentCatches = observer(({ className = '', onChoose }: UnsentCatchesProps) => {
  // A ref, since filling it during a render must not cause another one.
  const shown = useRef(new Map<string, UnsentProps>()).current
  // Drafts the user removed himself, which must vanish instead of being shown as published.
  const removed = useRef(new Set<string>()).current
  const cards = quickCards().filter(card => !isFinished(card))
  const remove = async (draft: CatchDraft) => {
    // Marked before the question, because the draft may drop out of the list before the promise
    // settles. Refusing takes the mark back.
    removed.add(draft.id)
    if (!(await askToRemove(draft))) removed.delete(draft.id)
  }
  const leave = (way: CatchWay) => {
    // Without this, rows that are gone would show again if the list stays mounted.
    shown.clear()
    onChoose(way)
  }
  const rows = new Map<string, UnsentProps>()
  if (cards.length > 0)
    rows.set('cards', {
      photo: cards[0]?.photos[0],
      title: `快速记录 ${cards.length}条`,
      state: stateOfCards(cards),
      onOpen: () => leave(goOnWithCards),
    })
  for (const draft of formDrafts())
    rows.set(draft.id, {
      photo: draft.photos[0],
      title: draft.fish?.fishName ?? '未选择鱼种',
      state: stateOf(draft),
      isRefused: draft.why !== undefined,
      time: draft.fishTime,
      onOpen: () => leave(goOnWith(draft.id)),
      removal: removalOf(draft),
      onRemove: () => void remove(draft),
    })
  // Rows that are gone don't keep the section alive: once nothing is waiting, it disappears as a
  // whole.
  if (rows.size === 0) return null
  // Setting a key that a Map already holds keeps its position. If A and B were shown and A goes
  // out, rows holds only B, but shown still gives A, then B.
  for (const [id, row] of rows) shown.set(id, row)
  return (
    <section className={`${styles.unsent} ${className}`}>
      <h2>未发布的渔获</h2>
      {[...shown].map(([id, row]) => {
        const isGone = !rows.has(id)
        if (isGone && removed.has(id)) return null
        // The later spread wins, so a row that is gone keeps its photo and title but gets the
        // published text.
        return <Unsent key={id} {...row} {...(isGone && { state: '已发布', isGone })} />
      })}
    </section>
  )
})

interface UnsentProps {
  photo?: string
  title: string
  state: string
  isRefused?: boolean
  /** It has gone out. */
  isGone?: boolean
  /** Milliseconds. */
  time?: number
  onOpen: () => void
  /** The name of what `onRemove` does. */
  removal?: string
  onRemove?: () => void
}

/**
 * inert keeps a row that is gone from taking taps or focus, though its handlers are still
 * attached.
 */
const Unsent = ({ photo, title, state, isRefused, isGone, time, onOpen, removal, onRemove }: UnsentProps) => (
  <div className={styles.row} inert={isGone}>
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
  // Of three cards with one waiting, the text counts 2 not yet handed in and 1 waiting. An empty
  // list would pass as all waiting, so the caller asks only when there are cards.
  const waiting = cards.filter(isWaiting).length
  if (waiting === cards.length) return '等待自动入护，有网络时自动发出'
  return waiting > 0 ? `${cards.length - waiting}条还未入护，${waiting}条等待自动入护` : '还未入护，点此继续'
}

const isEdit = ({ catchId }: CatchDraft) => catchId !== undefined

function stateOf(draft: CatchDraft) {
  const { why, handedOver } = draft
  const also = isBeingChanged(draft) ? '；之后的修改未保存' : ''
  // Being handed over comes before a reason for refusal, and only here are later unsaved changes
  // mentioned. Otherwise the reason is shown, or a hint to go on with the edit or the draft.
  if (handedOver) return `${isEdit(draft) ? '修改' : ''}等待发布，有网络时自动发出${also}`
  return why ?? (isEdit(draft) ? '修改未保存，点此继续' : '草稿，点此继续填写')
}
