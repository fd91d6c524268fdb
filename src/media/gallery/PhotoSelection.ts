import { observableShallow } from 'mobx'
import { makeModel } from '../../base/model'
import { showToast } from '../../common/popups/toast'
import type { LibraryPhoto } from '../photos/PhotoLibrary'

export const isVideo = ({ seconds }: LibraryPhoto) => seconds !== undefined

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
    return this.numberOf(photo) !== undefined || this.refusalOf(photo) === undefined
  }

  /** Pictures and videos never go together; the first one decides. */
  private refusalOf(photo: LibraryPhoto): string | undefined {
    const [first] = this.photos
    if (this.photos.length >= this.most) return '已达到最大选择数量'
    if (!first || isVideo(first) === isVideo(photo)) return undefined
    return isVideo(first) ? '已选择视频,不能同时选择图片' : '已选择图片,不能同时选择视频'
  }

  toggle(photo: LibraryPhoto) {
    const number = this.numberOf(photo)
    const refusal = this.refusalOf(photo)
    if (number) this.photos.splice(number - 1, 1)
    else if (refusal) showToast(refusal)
    else this.photos.push(photo)
  }
}
