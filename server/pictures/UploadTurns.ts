import { hourMs } from '../../src/base/chinaTime'
import { refuse } from '../answers'
import { ExpiringMap } from '../ExpiringMap'

/** Of one account, or of all guests together, at the same time: each lies in memory. */
const mostAtOnce = 4
/** Photos that a caller may send within an hour, so that nobody fills the disk. Guests add some to corrections only. */
const mostInHour = { user: 300, guest: 20 }

interface Sender {
  userId?: number
  ip: string
}

export class UploadTurns {
  private readonly underWay = new Map<number | undefined, number>()
  private readonly sent: ExpiringMap<{ photos: number }>

  constructor(now: () => number) {
    this.sent = new ExpiringMap(now, hourMs)
  }

  async run<T>({ userId, ip }: Sender, upload: () => Promise<T>): Promise<T> {
    const sender = userId === undefined ? `guest ${ip}` : `user ${userId}`
    if (!this.sent.get(sender)) this.sent.set(sender, { photos: 0 })
    const sent = this.sent.get(sender)!
    if (sent.photos >= (userId === undefined ? mostInHour.guest : mostInHour.user))
      refuse('一小时内上传的图片太多，请稍后再试', 429)
    const others = this.underWay.get(userId) ?? 0
    if (others >= mostAtOnce) refuse('同时上传的图片太多，请稍后重试', 503)
    this.underWay.set(userId, others + 1)
    try {
      const result = await upload()
      sent.photos++
      return result
    } finally {
      const left = this.underWay.get(userId)! - 1
      if (left > 0) this.underWay.set(userId, left)
      else this.underWay.delete(userId)
    }
  }
}
