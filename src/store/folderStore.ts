import {
  anyText,
  optional,
  orElse,
  type RecordOf,
  record,
  recordWriter,
  text,
  wholeNumber,
} from '../base/readers'
import { uniqueMilliseconds } from '../base/uniqueTime'
import { RecordList } from './RecordList'
import { writeRecords } from './writeRecords'

const fields = {
  id: text,
  /** Missing at the top. */
  parentFolderId: optional(text),
  name: orElse(anyText, ''),
  sortOrder: orElse(wholeNumber, 0),
  createdAt: orElse(wholeNumber, 0),
  updatedAt: orElse(wholeNumber, 0),
  deletedAt: optional(wholeNumber),
}

/** Holds own objects and tracks. Times are milliseconds since 1970. */
export type MapFolder = RecordOf<typeof fields>

/** The user's folders, deleted ones included. */
export const mapFolders = new RecordList<MapFolder>('mapFoldersV1', {
  read: record(fields),
  write: recordWriter(fields),
})

/** In code-unit order, whatever language the phone speaks. */
const byText = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

const folderOrder = (a: MapFolder, b: MapFolder) => a.sortOrder - b.sortOrder || byText(a.name, b.name)

/** Those that are there, in the order of the siblings. */
export const listFolders = (): MapFolder[] =>
  mapFolders.items.filter(({ deletedAt }) => deletedAt === undefined).sort(folderOrder)

export function findLiveFolder(id: string | undefined): MapFolder | undefined {
  const folder = id === undefined ? undefined : mapFolders.get(id)
  return folder?.deletedAt === undefined ? folder : undefined
}

const defaultFolders = {
  marker: { id: 'folder_default_marker', name: '标记', sortOrder: 0 },
  track: { id: 'folder_default_track', name: '轨迹', sortOrder: 1 },
  measure: { id: 'folder_default_measure', name: '测量', sortOrder: 2 },
} as const
export type DefaultFolder = keyof typeof defaultFolders

/** From older versions: markers lie in it where there is no default folder for them. */
const generalFolder = 'folder_default'

export const isDefaultFolder = (id: string) =>
  id === generalFolder || Object.values(defaultFolders).some(folder => folder.id === id)

/** Makes those that are missing. A name that the user has given to one stays. */
export async function ensureDefaultFolders(): Promise<MapFolder[]> {
  await mapFolders.load()
  const now = uniqueMilliseconds()
  const general = findLiveFolder(generalFolder)
  const standsIn = general !== undefined && !findLiveFolder(defaultFolders.marker.id)
  await writeRecords(write => {
    // With another order it has not become the folder of markers yet.
    if (standsIn && general.sortOrder !== 0)
      write.put(mapFolders, { ...general, name: defaultFolders.marker.name, sortOrder: 0, updatedAt: now })
    for (const folder of Object.values(defaultFolders))
      if (!findLiveFolder(folder.id) && !(standsIn && folder === defaultFolders.marker))
        write.put(mapFolders, { ...folder, createdAt: now, updatedAt: now })
  })
  return listFolders()
}

/** Where something new is filed, unless the user chooses another folder. */
export function defaultFolderIdFor(kind: DefaultFolder): string | undefined {
  const usual = findLiveFolder(defaultFolders[kind].id)
  const general = kind === 'marker' ? findLiveFolder(generalFolder) : undefined
  return (usual ?? general ?? listFolders()[0])?.id
}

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
  const folder: MapFolder = {
    id: `folder_${now}`,
    parentFolderId,
    name,
    sortOrder: Math.max(-1, ...siblings.map(({ sortOrder }) => sortOrder)) + 1,
    createdAt: now,
    updatedAt: now,
  }
  await mapFolders.put(folder)
  return folder
}

export const renameFolder = (id: string, name: string) => changeFolder(id, { name })

/** It stays in the list, so that the server hears of it. Whoever calls this has seen that it is empty. */
export const softDeleteFolder = (id: string) => changeFolder(id, { deletedAt: uniqueMilliseconds() })

async function changeFolder(id: string, changes: Partial<MapFolder>) {
  await mapFolders.load()
  const folder = findLiveFolder(id)
  if (folder) await mapFolders.put(changedFolder(folder, changes))
}

/** The later change counts on all phones, also when the clock of the one before it was ahead. */
export const changedFolder = (folder: MapFolder, changes: Partial<MapFolder>): MapFolder => ({
  ...folder,
  ...changes,
  updatedAt: Math.max(uniqueMilliseconds(), folder.updatedAt + 1),
})
