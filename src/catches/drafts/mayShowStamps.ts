import { askYesOrNo } from '../../common/popups/dialogs'
import type { CatchDraft } from './catchDraft'
import { isStamped } from './changedDraft'

/**
 * Asks before photos go out whose stamp tells the place that the user hides. When he would rather have others, `exchange`
 * lets him choose them. His answer also counts for so many `others` of which he is told.
 */
export async function mayShowStamps(draft: CatchDraft, exchange: (photos: string[]) => unknown, others = 0) {
  const telling = tellingPhotos(draft)
  const answer = telling.length === 0 || (await askYesOrNo(question(others)))
  if (answer === false) void exchange(telling)
  return answer === true
}

const question = (others: number) => ({
  title: '水印会透露位置',
  content: `您隐藏了位置，但照片水印上可能写着坐标和地址，别人看得到。${others > 0 ? `另外${others}张照片也是这样。` : ''}`,
  confirm: '仍然发布',
  cancel: '换一张照片',
})

export function tellingPhotos({ photos, stamped = [], showLocation, isShared, catchId, edits }: CatchDraft) {
  if (showLocation || !isShared) return []
  // About those of a published catch he has decided before, unless he hides or shares it only now.
  const isOpen = catchId === undefined || 'showLocation' in edits || 'isShared' in edits
  return photos.filter(photo => isStamped(photo) || (isOpen && stamped.includes(photo)))
}
