/*
 * Holds the list of one folder's objects and the selection in it, and moves or deletes the
 * selected ones together. The list is derived from mapObjects.live, so it follows the store; only
 * the mode, the selected ids and the steady order are kept here. Both batch actions ask the user
 * first and then go through `run`, which clears the selection after a success.
 */
import { observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { findLiveFolder, type MapFolder } from '../../store/folderStore'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { pickTargetFolder } from './folderActions'
import { askToDeleteMany } from './folderDialogs'
import { deleteMany, moveMany } from './objectActions'
import { SteadyOrder } from './SteadyOrder'

export class FolderContentsModel {
  private selectionMode = false
  /**
   * Has to be replaced as a whole, since observableRef watches the reference only: an id added to
   * the present set would redraw nothing.
   */
  private selectedIds: ReadonlySet<string> = new Set()
  private readonly order = new SteadyOrder()
  /** Busy while the selected objects are moved or deleted. */
  readonly batch = new OneAtATime()

  constructor(
    private readonly life: PageLife,
    private readonly folderId: string,
  ) {
    makeModel<this, 'folderId' | 'selectedIds'>(this, {
      folderId: false,
      selectedIds: observableRef,
    })
  }

  get folder(): MapFolder | undefined {
    return findLiveFolder(this.folderId)
  }

  get objects(): MapObject[] {
    return this.order.of(mapObjects.live.filter(({ folderId }) => folderId === this.folderId))
  }

  /** Ends by itself when nothing is left to select. */
  get selecting(): boolean {
    return this.selectionMode && this.objects.length > 0
  }

  /** Leads to the map, which shows it. */
  open({ id }: MapObject) {
    this.life.close(id)
  }

  /** In the order of the list. */
  get selected(): MapObject[] {
    // Starts from the objects that are there now, so the id of one that has since been deleted or
    // moved away may linger in selectedIds without being counted.
    return this.objects.filter(({ id }) => this.selectedIds.has(id))
  }

  get allSelected(): boolean {
    // Comparing lengths is enough, because `selected` is a part of `objects`.
    return this.selected.length === this.objects.length
  }

  isSelected({ id }: MapObject): boolean {
    return this.selectedIds.has(id)
  }

  setSelecting(selecting: boolean) {
    this.selectionMode = selecting
    this.select([])
  }

  toggle({ id }: MapObject) {
    const ids = new Set(this.selectedIds)
    // `delete` tells whether the id was there: toggling a in {a, b} leaves {b}, and toggling it
    // again gives {b, a}.
    if (!ids.delete(id)) ids.add(id)
    this.selectedIds = ids
  }

  toggleAll() {
    this.select(this.allSelected ? [] : this.objects.map(({ id }) => id))
  }

  private select(ids: readonly string[]) {
    this.selectedIds = new Set(ids)
  }

  async moveSelected() {
    // Taken before the user is asked, so that what moves is what was selected when the button was
    // pressed.
    const { selected } = this
    const target = await pickTargetFolder()
    if (target) await this.run(() => moveMany(selected, target))
  }

  async deleteSelected() {
    const { selected } = this
    if (await askToDeleteMany(selected.length)) await this.run(() => deleteMany(selected))
  }

  /** When it fails they stay selected, for another try. */
  private async run(change: () => Promise<boolean>) {
    if (await this.batch.run(change)) this.select([])
  }
}
