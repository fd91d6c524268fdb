import { makeModel } from '../../base/model'
import { otherWindows } from '../../store/otherWindows'

interface Sent {
  photoId: string
  /** From 0 to 1. */
  part: number
  /** Once it is up. */
  address?: string
}

/** How far the photo is that goes up now; every window learns it from the one that sends. */
class UploadProgress {
  private now?: Sent
  private readonly addresses = new Map<string, string>()
  private readonly tellOthers = otherWindows<Sent | undefined>('upload progress', now => this.show(now))

  constructor() {
    makeModel<UploadProgress, 'tellOthers'>(this, { tellOthers: false })
  }

  /** Missing while the photo waits. */
  of(photoId: string): number | undefined {
    return this.now?.photoId === photoId ? this.now.part : undefined
  }

  /** Of a photo that has gone up since the app's start: whoever still knows it as waiting finds it here. */
  addressOf(photoId: string): string | undefined {
    return this.addresses.get(photoId)
  }

  tell(now?: Sent) {
    this.show(now)
    this.tellOthers(now)
  }

  private show(now?: Sent) {
    this.now = now
    if (now?.address) this.addresses.set(now.photoId, now.address)
  }
}

export const uploadProgress = new UploadProgress()
