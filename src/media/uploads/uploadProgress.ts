import { makeModel } from '../../common/model'
import { otherWindows } from '../../store/otherWindows'

interface Sent {
  photoId: string
  /** From 0 to 1. */
  part: number
}

/** How far the photo is that goes up now; every window learns it from the one that sends. */
class UploadProgress {
  private now?: Sent
  private readonly tellOthers = otherWindows<Sent | undefined>('upload progress', now => this.show(now))

  constructor() {
    makeModel<UploadProgress, 'tellOthers'>(this, { tellOthers: false })
  }

  /** Missing while the photo waits. */
  of(photoId: string): number | undefined {
    return this.now?.photoId === photoId ? this.now.part : undefined
  }

  tell(now?: Sent) {
    this.show(now)
    this.tellOthers(now)
  }

  private show(now?: Sent) {
    this.now = now
  }
}

export const uploadProgress = new UploadProgress()
