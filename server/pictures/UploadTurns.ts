import { refuse } from '../answers'

/** Of one account, or of all guests, at the same time: each lies in memory. */
const mostUploads = 4

export class UploadTurns {
  private readonly underWay = new Map<number | undefined, number>()

  async run<T>(userId: number | undefined, upload: () => Promise<T>): Promise<T> {
    const others = this.underWay.get(userId) ?? 0
    if (others >= mostUploads) refuse('同时上传的图片太多，请稍后重试', 503)
    this.underWay.set(userId, others + 1)
    try {
      return await upload()
    } finally {
      const left = this.underWay.get(userId)! - 1
      if (left > 0) this.underWay.set(userId, left)
      else this.underWay.delete(userId)
    }
  }
}
