import { observableShallow } from 'mobx'
import { makeModel } from '../../common/model'
import { showToast } from '../../common/overlays/toast'
import type { LibraryPhoto } from '../../platform/photos/PhotoLibrary'

/** The chosen photos in the order in which they were chosen, whatever albums they are from. */
export class PhotoSelection {
  photos: LibraryPhoto[] = []

  constructor(private readonly most: number) {
    makeModel<this, 'most'>(this, { photos: observableShallow, most: false })
  }

  /** Counted from 1; missing for a photo that is not chosen. */
  numberOf({ id }: LibraryPhoto): number | undefined {
    return this.photos.findIndex(photo => photo.id === id) + 1 || undefined
  }

  canTake(photo: LibraryPhoto): boolean {
    return this.photos.length < this.most || this.numberOf(photo) !== undefined
  }

  toggle(photo: LibraryPhoto) {
    const number = this.numberOf(photo)
    if (number) this.photos.splice(number - 1, 1)
    else if (this.canTake(photo)) this.photos.push(photo)
    else showToast('已达到最大选择数量')
  }
}
