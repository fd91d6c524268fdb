import { anyText, optional, orElse, text, wholeNumber } from '../base/readers'
import { uniqueMilliseconds } from '../base/uniqueTime'
import { type ReadBy, SyncedList, syncedForm } from './SyncedList'
import { readSyncMeta } from './syncMeta'
import { writeRecords } from './writeRecords'

const folderForm = syncedForm({
  /** Missing at the top. */
  parentFolderId: optional(text),
  name: orElse(anyText, '未命名文件夹'),
  sortOrder: orElse(wholeNumber, 0),
})

/** Holds own objects and tracks. */
export type MapFolder = ReadBy<typeof folderForm>

/** The user's folders, deleted ones included. */
export const mapFolders = new SyncedList('map_folder', {
  name: 'mapFoldersV1',
  ...folderForm,
  opType: ({ deletedAt }) => (deletedAt === undefined ? 'folder_upsert' : 'folder_delete'),
})

/** In code-unit order, whatever language the phone speaks. */
const byText = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

const folderOrder = (a: MapFolder, b: MapFolder) => a.sortOrder - b.sortOrder || byText(a.name, b.name)

/** Those that are there, in the order of the siblings. */
export const listFolders = (): MapFolder[] => [...mapFolders.live].sort(folderOrder)

export const findLiveFolder = (id: string | undefined): MapFolder | undefined =>
  id === undefined ? undefined : mapFolders.findLive(id)

const defaultFolders = {
  marker: { id: 'folder_default_marker', name: '标记', sortOrder: 0 },
  track: { id: 'folder_default_track', name: '轨迹', sortOrder: 1 },
  measure: { id: 'folder_default_measure', name: '测量', sortOrder: 2 },
} as const
export type DefaultFolder = keyof typeof defaultFolders

/** Markers lie in it where there is no default folder for them. */
const generalFolder = 'folder_default'

export const isDefaultFolder = (id: string) =>
  id === generalFolder || Object.values(defaultFolders).some(folder => folder.id === id)

/** Every phone makes the same ones, so the others need to hear of one only when the user has changed it. */
const nothingToSend = readSyncMeta({ syncState: 'synced' })!

/** Makes those that are missing. A name that the user has given to one stays. */
export async function ensureDefaultFolders(): Promise<MapFolder[]> {
  await mapFolders.load()
  const now = uniqueMilliseconds()
  const general = findLiveFolder(generalFolder)
  const standsIn = general !== undefined && !findLiveFolder(defaultFolders.marker.id)
  await writeRecords(write => {
    // With another order it has not become the folder of markers yet.
    if (standsIn && general.sortOrder !== 0)
      mapFolders.putChange(write, general.id, { name: defaultFolders.marker.name, sortOrder: 0 })
    for (const folder of Object.values(defaultFolders))
      if (standsIn && folder === defaultFolders.marker) continue
      else if (mapFolders.get(folder.id)) mapFolders.bringBack(write, folder.id)
      else write.put(mapFolders, { ...folder, createdAt: now, updatedAt: now, syncMeta: nothingToSend })
  })
  return listFolders()
}

/** Where something new is filed, unless the user chooses another folder. */
export function defaultFolderIdFor(kind: DefaultFolder): string | undefined {
  const usual = findLiveFolder(defaultFolders[kind].id)
  const general = kind === 'marker' ? findLiveFolder(generalFolder) : undefined
  return (usual ?? general ?? listFolders()[0])?.id
}

/**
 * Where something lies that names this folder: there, unless it was deleted. One that this phone doesn't know has yet
 * to come from the cloud.
 */
export const filedIn = (kind: DefaultFolder, id?: string): string | undefined =>
  id !== undefined && mapFolders.get(id)?.deletedAt === undefined ? id : defaultFolderIdFor(kind)

export interface FolderInTree {
  folder: MapFolder
  /** 0 at the top. */
  depth: number
  /** Where it is found; missing at the top. */
  parent?: FolderInTree
}

/** Every folder once, each followed by what lies in it; at the end those whose parent is missing or in a circle. */
export function flattenFolderTree(): FolderInTree[] {
  const folders = listFolders()
  const ids = new Set(folders.map(({ id }) => id))
  const children = new Map<string | undefined, MapFolder[]>()
  for (const folder of folders) {
    const siblings = children.get(folder.parentFolderId)
    if (siblings) siblings.push(folder)
    else children.set(folder.parentFolderId, [folder])
  }
  const visited = new Set<string>()
  const found: FolderInTree[] = []
  const visit = (folder: MapFolder, parent?: FolderInTree) => {
    if (visited.has(folder.id)) return
    visited.add(folder.id)
    const place = { folder, parent, depth: parent ? parent.depth + 1 : 0 }
    found.push(place)
    for (const child of children.get(folder.id) ?? []) visit(child, place)
  }
  const top = children.get(undefined) ?? []
  const lost = folders.filter(({ parentFolderId }) => !ids.has(parentFolderId ?? ''))
  for (const folder of [...top, ...lost, ...folders]) visit(folder)
  return found
}

/** From the top down to the folder itself. */
export function folderTrail(place: FolderInTree | undefined): MapFolder[] {
  return place ? [...folderTrail(place.parent), place.folder] : []
}

export interface FolderOption {
  id: string
  /** What it is called in the list. */
  label: string
}

/** What a form offers: first the folders made for its kind, then all others as a tree. */
export function folderOptions(kind: DefaultFolder): FolderOption[] {
  const tree = flattenFolderTree()
  const usual = [defaultFolders[kind].id, ...(kind === 'marker' ? [generalFolder] : [])]
  const first = usual.flatMap(id => tree.filter(({ folder }) => folder.id === id))
  return [...new Set([...first, ...tree])].map(({ folder, depth }) => ({
    id: folder.id,
    label: depth === 0 ? folder.name : `${'  '.repeat(depth)}↳ ${folder.name}`,
  }))
}

/** Where something can be moved to, by the folders' whole paths. */
export const folderTargets = (present?: string): FolderOption[] =>
  flattenFolderTree()
    .filter(({ folder }) => folder.id !== present)
    .map(place => ({
      id: place.folder.id,
      label: folderTrail(place)
        .map(({ name }) => name)
        .join(' / '),
    }))

/** At the end of its siblings. */
export async function createFolder(name: string, parentFolderId?: string): Promise<MapFolder> {
  await mapFolders.load()
  const now = uniqueMilliseconds()
  const siblings = listFolders().filter(folder => folder.parentFolderId === parentFolderId)
  return mapFolders.add({
    id: `folder_${now}`,
    parentFolderId,
    name,
    sortOrder: Math.max(-1, ...siblings.map(({ sortOrder }) => sortOrder)) + 1,
  })
}

export const renameFolder = (id: string, name: string) => mapFolders.change(id, { name })
