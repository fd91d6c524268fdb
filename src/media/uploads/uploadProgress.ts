import { makeModel } from '../../base/model'
import { otherWindows } from '../../store/otherWindows'

interface Sent {
  photoId: string
  /** From 0 to 1; missing when it has ended. */
  part?: number
}

/** How far the photos are that go up now; every window learns it from the one that sends. */
class UploadProgress {
  private readonly parts = new Map<string, number>()
  private readonly tellOthers = otherWindows<Sent>('photo progress', sent => this.show(sent))

  constructor() {
    makeModel<UploadProgress, 'tellOthers'>(this, { tellOthers: false })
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

  tell(photoId: string, part?: number) {
    this.show({ photoId, part })
    this.tellOthers({ photoId, part })
  }

  private show({ photoId, part }: Sent) {
    if (part === undefined) this.parts.delete(photoId)
    else this.parts.set(photoId, part)
  }
}

export const uploadProgress = new UploadProgress()
