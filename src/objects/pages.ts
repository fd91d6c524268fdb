import { page } from '../navigation/page'
import type { FolderOption } from './folderStore'

export interface FolderChoiceProps {
  /** "选择文件夹", when missing. */
  title?: string
  folders: readonly FolderOption[]
  /** The folder that is marked as the present one. */
  current?: string
}

/** Gives the id of the folder that the user taps. */
export const folderChoicePage = page<FolderChoiceProps>(() =>
  import('./folders/FolderChoicePage').then(file => file.FolderChoicePage),
).returns<string>()
