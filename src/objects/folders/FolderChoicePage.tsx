/*
 * Lists the folders it is given as tiles and closes the page with the id of the one that is
 * tapped, which is the answer for whoever opened it. The current folder is drawn as pressed, yet
 * can still be chosen. An empty list shows a text instead.
 */
import { Check, ChevronRight, Folder, FolderOpen } from 'lucide-react'
import { Page } from '../../common/controls/Page'
import { EmptyView } from '../../common/loading/loadStateViews'
import { usePageLife } from '../../common/PageLife'
import type { FolderOption } from '../../store/folderStore'
import type { FolderChoiceProps } from '../pages'
import styles from './FolderChoicePage.module.css'

/**
 * Without `current` no tile is marked, as no folder's id equals undefined.
 */
export function FolderChoicePage({ title = '选择文件夹', folders, current }: FolderChoiceProps) {
  const life = usePageLife()
  return (
    <Page title={title}>
      {folders.length === 0 && <EmptyView text="暂无可选择文件夹" />}
      <div className={styles.folders}>
        {folders.map(folder => (
          <FolderTile
            key={folder.id}
            folder={folder}
            chosen={folder.id === current}
            onChoose={() => life.close(folder.id)}
          />
        ))}
      </div>
    </Page>
  )
}

interface FolderTileProps {
  folder: FolderOption
  chosen: boolean
  onChoose: () => void
}

const FolderTile = ({ folder, chosen, onChoose }: FolderTileProps) => (
  <button type="button" className={styles.folder} aria-pressed={chosen} onClick={onChoose}>
    {chosen ? <FolderOpen /> : <Folder />}
    <span className={styles.name}>{folder.label}</span>
    {chosen ? <Check /> : <ChevronRight />}
  </button>
)
