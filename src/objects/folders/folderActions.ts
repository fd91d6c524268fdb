/*
 * Creates, renames and deletes folders, and lets the user choose one as the target of a move. Each
 * change first asks the user, does nothing if the dialog gives nothing back, and then runs through
 * `attempt` with the text to show on success. The checks before a deletion answer with a toast
 * instead of a dialog.
 */
import { attempt } from '../../common/popups/attempt'
import { askToDelete, showActionSheet } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { push } from '../../navigation/stack'
import {
  createFolder,
  folderTargets,
  isDefaultFolder,
  listFolders,
  type MapFolder,
  mapFolders,
  renameFolder,
} from '../../store/folderStore'
import { folderChoicePage } from '../pages'
import { askNewFolderName, askOtherFolderName } from './folderDialogs'

/** How much lies in a folder itself, without its sub-folders. */
export interface FolderCounts {
  objects: number
  tracks: number
}

export async function createFolderNamed(parent?: MapFolder) {
  const name = await askNewFolderName(parent !== undefined)
  if (name) await attempt(() => createFolder(name, parent?.id), '文件夹已创建')
}

/**
 * The counts come as a function, so that they are read when delete is pressed and not when the
 * menu opens. The default folder gets no entry for deletion.
 */
export const showFolderActions = (folder: MapFolder, counts: () => FolderCounts) =>
  showActionSheet(
    [
      { label: '重命名', onPressed: () => void rename(folder) },
      ...(isDefaultFolder(folder.id)
        ? []
        : [{ label: '删除', isDestructive: true, onPressed: () => void deleteChecked(folder, counts()) }]),
    ],
    { title: folder.name },
  )

async function rename({ id, name: present }: MapFolder) {
  const name = await askOtherFolderName(present)
  // An unchanged name is dropped here, so nothing is written and no toast claims an update.
  if (name && name !== present) await attempt(() => renameFolder(id, name), '文件夹已更新')
}

/** Only an empty folder goes, so that nothing goes with it. */
async function deleteChecked({ id, name }: MapFolder, { objects, tracks }: FolderCounts) {
  // Needs a check of its own, as the counts leave sub-folders out: a folder with 0 objects, 0
  // tracks and one sub-folder would pass the next one.
  if (listFolders().some(({ parentFolderId }) => parentFolderId === id))
    return showToast('请先处理该文件夹下的子文件夹')
  if (objects + tracks > 0)
    return showToast(`请先移动或删除该文件夹下的数据（${objects} 条对象，${tracks} 条轨迹）`)
  if (await askToDelete('文件夹', name)) await attempt(() => mapFolders.delete(id), '文件夹已删除')
}

/** Offers every folder but the present one. Gives the id of the chosen one, or nothing. */
export async function pickTargetFolder(present?: string): Promise<string | undefined> {
  const folders = folderTargets(present)
  if (folders.length > 0) return push(folderChoicePage, { title: '选择目标文件夹', folders })
  showToast('暂无可移动的目标文件夹')
  return undefined
}
