import { observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import type { RecordList } from '../../store/RecordList'
import { mapObjects } from '../mapObjectStore'
import { type MarkerDraft, markerDrafts } from '../markers/markerDrafts'
import { type UnsavedDrawing, unsavedDrawings } from '../measure/unsavedDrawing'

interface Left {
  markers: readonly MarkerDraft[]
  drawings: readonly UnsavedDrawing[]
}

/**
 * What the user had not finished when the app was ended, or when he signed out. It waits on the map until he goes on with it or gives it up.
 */
class Unsaved {
  private left: Left = { markers: [], drawings: [] }

  constructor() {
    makeModel<this, 'left'>(this, { left: observableRef })
  }

  /** Only what is as it was: by now the user may be at it, or be somebody else. */
  get markers() {
    return this.left.markers.filter(each => each === markerDrafts.get(each.id))
  }

  get drawings() {
    return this.left.drawings.filter(each => each === unsavedDrawings.get(each.id))
  }

  offer(left: Left) {
    this.left = left
  }
}

export const unsaved = new Unsaved()

/** To be called before the user can begin with something new; gives a function that offers what there is by then. */
export async function findUnsaved() {
  const [markers, drawings] = await Promise.all([itemsOf(markerDrafts), itemsOf(unsavedDrawings)])
  return async () => {
    // What was measured may be one of them.
    await mapObjects.load()
    unsaved.offer({ markers, drawings })
  }
}

/** None when the phone can't read them, which the list itself notes. */
async function itemsOf<T extends object>(list: RecordList<T>): Promise<readonly T[]> {
  await list.load().catch(() => undefined)
  return list.items
}
