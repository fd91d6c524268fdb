/*
 * Turns the shared lists of folders, objects and tracks into the rows of a browsing page. The
 * state is small: the current folder, the kinds filtered for and a `SteadyOrder`; tree, groups,
 * trail and rows are derived from these and the lists. `show` and `toggleKind` change that state
 * and start a new order, while `open` ends the page with the id of the picked object.
 */
import { observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { push } from '../../navigation/stack'
import {
  ensureDefaultFolders,
  type FolderInTree,
  flattenFolderTree,
  folderTrail,
  type MapFolder,
  mapFolders,
} from '../../store/folderStore'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { folderContentsPage, type OwnKind } from '../pages'
import type { TrackSession } from '../tracks/trackSession'
import { trackSessions } from '../tracks/trackStore'
import type { FolderCounts } from './folderActions'
import { groupByFolder } from './groupByFolder'
import { SteadyOrder } from './SteadyOrder'

export const ownKinds: { kind: OwnKind; label: string }[] = [
  { kind: 'marker', label: '标记' },
  { kind: 'measure', label: '测绘' },
  { kind: 'track', label: '轨迹' },
]

/**
 * Whatever is not a marker counts as a measurement.
 */
const kindOf = ({ objectType }: MapObject): OwnKind => (objectType === 'marker' ? 'marker' : 'measure')

export type BrowserRow =
  | { type: 'folder'; id: string; place: FolderInTree }
  | { type: 'object'; id: string; object: MapObject }
  | { type: 'track'; id: string; track: TrackSession }

/** Walks through the folders; with a filter, lists what lies in all of them together. */
export class FolderBrowserModel {
  /** Missing at the top. */
  currentFolderId?: string
  /**
   * Empty means browsing by folder; with one kind or more, the current folder no longer limits the
   * rows.
   */
  kindFilter: readonly OwnKind[]
  readonly reading: LoadState<true>
  /** Until another folder or other kinds are shown. */
  private order = new SteadyOrder()

  constructor(
    private readonly life: PageLife,
    kind?: OwnKind,
  ) {
    this.kindFilter = kind ? [kind] : []
    this.reading = new LoadState(life, readAll)
    // Only a new value is noticed in these two fields, not a change inside it, so the filter must
    // be replaced and never edited in place.
    makeModel<this, 'order'>(this, { kindFilter: observableRef, order: observableRef })
    life.onBack(() => this.navigateUp())
  }

  /** Mostly true from the start, as the map has read the same lists. */
  get ready(): boolean {
    return mapObjects.loaded && trackSessions.loaded && mapFolders.loaded
  }

  private get tree(): FolderInTree[] {
    return flattenFolderTree()
  }

  private get objects() {
    return groupByFolder(mapObjects.live)
  }

  private get tracks() {
    return groupByFolder(trackSessions.live)
  }

  private get place(): FolderInTree | undefined {
    return this.tree.find(({ folder }) => folder.id === this.currentFolderId)
  }

  /** Missing at the top, and when the folder has gone. */
  get currentFolder(): MapFolder | undefined {
    return this.place?.folder
  }

  get trail(): MapFolder[] {
    return folderTrail(this.place)
  }

  get rows(): BrowserRow[] {
    const { objects, tracks, kindFilter, order } = this
    // Undefined at the top and also when the folder has gone, so the page then falls back to the
    // top-level rows.
    const folder = this.currentFolder?.id
    const filtered = kindFilter.length > 0
    const shownObjects = filtered
      ? mapObjects.live.filter(object => kindFilter.includes(kindOf(object)))
      : (objects.get(folder) ?? [])
    const shownTracks = filtered
      ? trackSessions.live.filter(() => kindFilter.includes('track'))
      : (tracks.get(folder) ?? [])
    // Folders come first, then objects, then tracks. A filter leaves the folders out, as its
    // results come from all of them.
    return [
      ...(filtered ? [] : this.subfolders(folder)).map(
        place => ({ type: 'folder', id: place.folder.id, place }) as const,
      ),
      ...order.of(shownObjects).map(object => ({ type: 'object', id: object.id, object }) as const),
      ...order.of(shownTracks).map(track => ({ type: 'track', id: track.id, track }) as const),
    ]
  }

  /**
   * Without an id it gives the folders that have no parent, which are those at the top.
   */
  subfolders(id: string | undefined): FolderInTree[] {
    return this.tree.filter(({ parent }) => parent?.folder.id === id)
  }

  /**
   * Counts what lies directly in the folder; things in its subfolders are not added.
   */
  countsOf(folderId: string | undefined): FolderCounts {
    return {
      objects: this.objects.get(folderId)?.length ?? 0,
      tracks: this.tracks.get(folderId)?.length ?? 0,
    }
  }

  toggleKind(kind: OwnKind) {
    const others = this.kindFilter.filter(each => each !== kind)
    this.order = new SteadyOrder()
    // If taking the kind out made the list shorter, it was on and is now off; otherwise it is
    // added. From `marker`, toggling `track` gives both, and toggling `marker` gives the empty
    // filter.
    this.kindFilter = others.length < this.kindFilter.length ? others : [...others, kind]
  }

  show(folderId: string | undefined) {
    this.order = new SteadyOrder()
    this.currentFolderId = folderId
  }

  /** False at the top, where the page closes. */
  navigateUp(): boolean {
    if (!this.currentFolder) return false
    // A folder without a parent leads to undefined, which is the top.
    this.show(this.place?.parent?.folder.id)
    return true
  }

  /** Leads to the map, which shows the object. */
  open(objectId: string) {
    this.life.close(objectId)
  }

  /**
   * A pick on the contents page closes this page too, handing the id on.
   */
  async openContents(folderId: string) {
    const picked = await push(folderContentsPage, { folderId })
    if (picked) this.open(picked)
  }

  /**
   * Does the same as the back handler set in the constructor, but closes the page itself when
   * there is nowhere further up.
   */
  back() {
    if (!this.navigateUp()) this.life.close()
  }
}

/**
 * The data stays in the shared lists, so `true` only says that they are read. A list that fails to
 * load fails the whole reading.
 */
async function readAll(): Promise<true> {
  await Promise.all([mapObjects.load(), trackSessions.load(), mapFolders.load()])
  // Without the default folders the user still sees all that there is.
  await ensureDefaultFolders().catch(() => undefined)
  return true
}
