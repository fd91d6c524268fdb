import { formatDay } from '../../common/days'
import { tellUnsaved } from '../../common/popups/attempt'
import { askQuestion } from '../../common/popups/dialogs'
import { nothingYet } from '../../media/PictureTile'
import { usePictureAddress } from '../../media/picture'
import styles from './askToRemove.module.css'
import type { CatchDraft } from './catchDraft'
import { isToldOf, withdrawDraft } from './catchDrafts'
import { isHiding } from './hiddenLately'
import { takenBack } from './takenBack'

/** What the bin does with a draft. */
export const removalOf = ({ catchId }: CatchDraft) => (catchId ? '放弃修改' : '删除草稿')

/** What becomes of the draft, and of what the server may have of it. */
function lossOf(draft: CatchDraft): string {
  const { catchId, before, tried } = draft
  if (!catchId) return `照片和已填写的内容会一起删除${tried ? '，可能已发布的渔获也会撤回' : ''}。`
  // What hides goes out ahead of the rest.
  if (!isToldOf(draft) && isHiding(draft))
    return '只放弃还没有发布的修改。渔获或位置可能已经隐藏，可以重新编辑并公开。'
  if (!isToldOf(draft)) return '只放弃还没有发布的修改，已发布的渔获保持原样。'
  const { photos, showLocation, edits } = takenBack(draft)
  const hides = !showLocation && 'showLocation' in edits ? '，位置改为隐藏' : ''
  const lost = before?.photos.some(photo => !photos.includes(photo)) ? '，已移除的照片无法恢复' : ''
  return `修改可能已经发布。${before ? '有网络时会改回原来的内容' : '已发布的内容不会改回'}${hides}${lost}。`
}

/** Which one it is, as another may have taken its place under the finger. */
function Removed({ draft }: { draft: CatchDraft }) {
  const { photos, fish, fishTime } = draft
  const address = usePictureAddress(photos[0] ?? '')
  return (
    <>
      <span className={styles.removed}>
        <img src={address ?? nothingYet} alt="" />
        <b>{fish?.fishName ?? '未选择鱼种'}</b>
        {fishTime !== undefined && formatDay(new Date(fishTime), 'MM-dd HH:mm')}
      </span>
      {lossOf(draft)}
    </>
  )
}

/** Gives whether the user has given it up. */
export async function askToRemove(draft: CatchDraft): Promise<boolean> {
  const content = <Removed draft={draft} />
  const isSure = await askQuestion({ title: removalOf(draft), content, destructive: true })
  if (isSure) await withdrawDraft(draft).catch(tellUnsaved)
  return isSure
}
