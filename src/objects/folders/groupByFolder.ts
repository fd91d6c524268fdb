import { listFolders } from '../../store/folderStore'

/** What lies in no folder, or in one that has gone, is found at the top, under `undefined`. */
export function groupByFolder<T extends { folderId?: string }>(
  items: readonly T[],
): Map<string | undefined, T[]> {
  const folders = new Set(listFolders().map(({ id }) => id))
  const groups = new Map<string | undefined, T[]>()
  for (const item of items) {
    const folder = item.folderId !== undefined && folders.has(item.folderId) ? item.folderId : undefined
    const group = groups.get(folder)
    if (group) group.push(item)
    else groups.set(folder, [item])
  }
  return groups
}
