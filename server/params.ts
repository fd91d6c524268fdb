import type { FastifyRequest } from 'fastify'
import { type Gcj02, gcj02, isValidPosition } from '../src/base/coordinates'
import { clamp } from '../src/base/numbers'
import { anyRecord, type LooseRecord, number, text, wholeNumber, yesNo } from '../src/base/readers'

/** The fields of a request, wherever they stand: address, query, form or JSON. */
export class Params {
  constructor(readonly all: LooseRecord) {}

  static of({ query, body, params }: FastifyRequest): Params {
    return new Params({ ...anyRecord(query), ...anyRecord(body), ...anyRecord(params) })
  }

  /** Trimmed; missing when empty. */
  text(name: string): string | undefined {
    return text(this.all[name])
  }

  number(name: string): number | undefined {
    return number(this.all[name])
  }

  whole(name: string): number | undefined {
    return wholeNumber(this.all[name])
  }

  /** Whether it says yes. */
  says(name: string): boolean {
    return yesNo(this.all[name]) ?? false
  }

  /** Milliseconds; some pages send seconds. */
  time(name: string): number | undefined {
    const time = this.number(name)
    return time && time > 0 ? time * (time < 1e11 ? 1000 : 1) : undefined
  }

  /** The caller's own, unless other names are given; in GCJ-02 as all that travel, and missing unless both make sense. */
  position(latName = 'lat', lonName = 'lon'): Gcj02 | undefined {
    const [lat, lng] = [this.number(latName), this.number(lonName)]
    const position = lat !== undefined && lng !== undefined && gcj02(lat, lng)
    return position && isValidPosition(position) ? position : undefined
  }

  /** Of a list that comes in pages, from 1. */
  page(): number {
    return clamp(this.whole('currentPage') ?? 1, 1, 1_000_000)
  }
}
