import type { RecordList } from '../store/RecordList'
import { unsavedMarkers } from './markers/unsavedMarker'
import { unsavedDrawings } from './measure/unsavedDrawing'

/** Finds what the user was filling in when the system ended the app, and gives a function that offers it to him. */
export async function findUnsaved() {
  const [markers, drawings] = await Promise.all([itemsOf(unsavedMarkers), itemsOf(unsavedDrawings)])
  return async () => {
    for (const marker of markers) {
      const { offerUnsavedMarker } = await import('./markers/offerUnsavedMarker')
      await offerUnsavedMarker(marker)
    }
    for (const drawing of drawings) {
      const { offerUnsavedDrawing } = await import('./measure/offerUnsavedDrawing')
      await offerUnsavedDrawing(drawing)
    }
  }
}

/** None when the phone can't read them, which the list itself notes. */
async function itemsOf<T extends object>(list: RecordList<T>): Promise<readonly T[]> {
  await list.load().catch(() => undefined)
  return list.items
}
