import { isIPv6 } from 'node:net'
import { finished } from 'node:stream'
import type { FastifyReply, FastifyRequest } from 'fastify'
import { dayMs, hourMs } from '../../src/base/chinaTime'
import { serverCode } from '../../src/shared/serverCode'
import { refuse } from '../answers'
import { type Kind, type Limit, type Limits, limits } from './limits'
import { Tally } from './Tally'

/** Bytes that a call may bring, unless it says otherwise. */
export const usualBytes = 64 * 1024

/** What a call brings. One that doesn't say how much it is counts as the most that it may be. */
export const bytesOf = ({ method, headers }: FastifyRequest, most = usualBytes): number =>
  Number(headers['content-length'] ?? (method === 'GET' ? 0 : most))

/**
 * Whoever shares a line counts as one. By IPv6 it has endless addresses; many a one may choose all but the first three
 * of their eight parts.
 */
export const lineOf = (ip: string): string =>
  isIPv6(ip) && !ip.startsWith('::ffff:')
    ? ip.replace('::', ':0:0:0:0:').split(':').slice(0, 3).join(':')
    : ip

interface Caller {
  /** Missing for a guest. */
  userId?: number
  ip: string
}

interface Admission extends Pick<Caller, 'userId'> {
  kind?: Kind
  mostBytes?: number
}

interface Amount {
  calls: number
  bytes: number
}

/** Of what a caller may send in a day, so much is left when the disk is nearly full: others need room, too. */
const partOfLittleRoom = 0.02
const littleRoom = '服务器存储空间快满了，请稍后重试'
const tooMuchToday = '今天提交的内容太多，请明天再试'

/** Measures what each caller asks for, so that none makes trouble for all. `limits` says how much he may. */
export class Door {
  private readonly underWay = new Map<string, Amount>()
  private readonly callsInHour: Tally
  private readonly callsInDay: Tally
  private readonly bytesInDay: Tally
  private readonly told: Tally

  constructor(
    now: () => number,
    private readonly hasRoom: () => boolean,
  ) {
    this.callsInHour = new Tally(now, hourMs)
    this.callsInDay = new Tally(now, dayMs)
    this.bytesInDay = new Tally(now, dayMs)
    this.told = new Tally(now, hourMs)
  }

  /**
   * Refuses whoever has too much of this kind already. `bytes` is what he brings. Call the answer when it is over, with
   * the bytes that stay.
   */
  enter(kind: Kind, { userId, ip }: Caller, bytes = 0): (kept: number) => void {
    const { line, guests, user }: Limits = limits[kind]
    const measures: [whose: string, limit?: Limit][] = line ? [[`all at ${lineOf(ip)}`, line]] : []
    if (userId === undefined) measures.push([`guests at ${lineOf(ip)}`, guests])
    else measures.push([`user ${userId}`, user])
    const names = measures.map(([whose, limit = {}]) => {
      const name = `${kind} of ${whose}`
      const refusal = this.refusalOf(name, limit, bytes)
      return refusal ? this.refuse(name, refusal) : name
    })
    for (const name of names) this.count(name, bytes)
    return kept => {
      for (const name of names) this.end(name, bytes, kept)
    }
  }

  /** The same until a request is answered, ahead of reading what it brings. */
  admit(request: FastifyRequest, reply: FastifyReply, { kind = 'call', mostBytes, userId }: Admission = {}) {
    const bytes = bytesOf(request, mostBytes)
    const leave = this.enter(kind, { userId, ip: request.ip }, bytes)
    finished(reply.raw, () => leave(bytes))
  }

  private refusalOf(name: string, limit: Limit, bytes: number): string | undefined {
    const none = Number.POSITIVE_INFINITY
    const {
      atOnce = none,
      megabytesAtOnce = none,
      inHour = none,
      inDay = none,
      megabytesInDay = none,
    } = limit
    const now = this.underWay.get(name) ?? { calls: 0, bytes: 0 }
    // What is alone passes, however large: a track of days at sea comes in one answer, or never.
    const isTooMuch = now.calls > 0 && now.bytes + bytes > megabytesAtOnce * 1e6
    if (now.calls >= atOnce || isTooMuch) return '同时提交的内容太多，请稍后重试'
    if (this.callsInHour.of(name) >= inHour) return '操作过于频繁，请稍后再试'
    if (this.callsInDay.of(name) >= inDay) return tooMuchToday
    const share = (this.bytesInDay.of(name) + bytes) / 1e6 / megabytesInDay
    if (bytes === 0 || share <= partOfLittleRoom) return undefined
    if (share > 1) return tooMuchToday
    return this.hasRoom() ? undefined : littleRoom
  }

  /** The log names him once an hour. */
  private refuse(name: string, refusal: string): never {
    const reason = refusal === littleRoom ? 'The disk is nearly full' : 'Too much for one caller'
    if (this.told.of(name) === 0) console.warn(`${reason}: ${name}`)
    this.told.add(name)
    refuse(refusal, serverCode.tooOften)
  }

  private count(name: string, bytes: number) {
    const now = this.underWay.get(name) ?? { calls: 0, bytes: 0 }
    this.underWay.set(name, { calls: now.calls + 1, bytes: now.bytes + bytes })
    this.callsInHour.add(name)
    this.callsInDay.add(name)
  }

  private end(name: string, bytes: number, kept: number) {
    this.bytesInDay.add(name, kept)
    const now = this.underWay.get(name)!
    if (now.calls === 1) this.underWay.delete(name)
    else this.underWay.set(name, { calls: now.calls - 1, bytes: now.bytes - bytes })
  }
}
