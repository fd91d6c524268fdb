/*
 * Draws a folder as a row of the browser, with its name, a line of counts and two buttons, for a
 * new sub-folder and for the folder's menu. A tap on the row itself goes into the folder through
 * model.show.
 */
import { EllipsisVertical, Folder, FolderPlus } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { MapFolder } from '../../store/folderStore'
import type { FolderBrowserModel } from './FolderBrowserModel'
import { createFolderNamed, showFolderActions } from './folderActions'
import { ItemRow, RowButton } from './ItemRow'

export const FolderRow = observer(({ folder, model }: { folder: MapFolder; model: FolderBrowserModel }) => {
  const { objects, tracks } = model.countsOf(folder.id)
  const folders = model.subfolders(folder.id).length
  // Zeros are left out: 3 objects, 0 tracks and 1 sub-folder give `3 条对象 · 1 个子文件夹`. An empty
  // folder has no such line.
  const summary = [
    objects > 0 && `${objects} 条对象`,
    tracks > 0 && `${tracks} 条轨迹`,
    folders > 0 && `${folders} 个子文件夹`,
  ].filter(Boolean)
  return (
    <ItemRow
      icon={<Folder />}
      title={folder.name}
      details={summary.length > 0 ? [summary.join(' · ')] : []}
      onOpen={() => model.show(folder.id)}
    >
      <RowButton label="新建子文件夹" onTap={() => createFolderNamed(folder)}>
        <FolderPlus />
      </RowButton>
      <RowButton label="文件夹操作" onTap={() => showFolderActions(folder, () => model.countsOf(folder.id))}>
        <EllipsisVertical />
      </RowButton>
    </ItemRow>
  )
})
