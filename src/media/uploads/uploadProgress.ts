import { makeModel } from '../../base/model'

/** How far the photos are that go up now. */
class UploadProgress {
  private readonly parts = new Map<string, number>()

  constructor() {
    makeModel(this)
  }

  /** Missing while the photo waits. */
  of(photoId: string): number | undefined {
    return this.parts.get(photoId)
  }

  /** In words; missing while the photo waits. Phones tell only that it has begun. */
  textOf(photoId: string): string | undefined {
    const part = this.of(photoId)
    if (part === undefined) return undefined
    return part === 0 ? '上传中' : `上传中 ${Math.round(part * 100)}%`
  }

  /** From 0 to 1; without a part it has ended. */
  tell(photoId: string, part?: number) {
    if (part === undefined) this.parts.delete(photoId)
    else this.parts.set(photoId, part)
  }
}

export const uploadProgress = new UploadProgress()
