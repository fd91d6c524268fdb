import { Trash2 } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { formatDate } from '../../common/format'
import { askQuestion } from '../../common/popups/dialogs'
import { PictureTile } from '../../media/PictureTile'
import type { CatchWay } from '../catchWay'
import { type CatchDraft, catchDrafts, removeDraft } from './catchDrafts'
import { goOnWith } from './newCatch'
import styles from './UnsentCatches.module.css'

/** What lies on this phone only: catches that wait for a network, that were refused, or are not filled in yet. */
export const UnsentCatches = observer(({ onChoose }: { onChoose: (way: CatchWay) => void }) => {
  if (catchDrafts.items.length === 0) return null
  return (
    <section className={styles.unsent}>
      <h2>未发布的渔获</h2>
      {catchDrafts.items.map(draft => (
        <Unsent key={draft.id} draft={draft} onOpen={() => onChoose(goOnWith(draft.id))} />
      ))}
    </section>
  )
})

const Unsent = ({ draft, onOpen }: { draft: CatchDraft; onOpen: () => void }) => {
  const { photos, fish, fishTime, refusal } = draft
  return (
    <div className={styles.row}>
      <span className={styles.photo}>
        {photos[0] && <PictureTile picture={photos[0]} label="继续填写" onClick={onOpen} />}
      </span>
      <button type="button" className={styles.words} onClick={onOpen}>
        <b>{fish?.fishName ?? '未选择鱼种'}</b>
        <small className={refusal && styles.refused}>{stateOf(draft)}</small>
        {fishTime !== undefined && <small>{formatDate(new Date(fishTime), 'MM-dd HH:mm')}</small>}
      </button>
      <button
        type="button"
        className={styles.remove}
        aria-label="删除草稿"
        onClick={() => askToRemove(draft)}
      >
        <Trash2 />
      </button>
    </div>
  )
}

const stateOf = ({ isSent, refusal }: CatchDraft) =>
  isSent ? '等待发布，有网络时自动发出' : (refusal ?? '草稿，点此继续填写')

async function askToRemove({ id }: CatchDraft) {
  const question = { title: '删除草稿', content: '照片和已填写的内容会一起删除。', destructive: true }
  if (await askQuestion(question)) await removeDraft(id)
}
