import type { FastifyRequest } from 'fastify'
import { type Gcj02, gcj02, isValidPosition } from '../src/common/coordinates'
import { clamp } from '../src/common/numbers'
import {
  anyRecord,
  type LooseRecord,
  number,
  type Reader,
  text,
  wholeNumber,
  yesNo,
} from '../src/common/values'

/** The fields of a request, wherever they stand: address, query, form or JSON. */
export class Params {
  constructor(
    readonly all: LooseRecord,
    /** The body as it came, for the few calls that send a list. */
    readonly body?: unknown,
  ) {}

  static of({ query, body, params }: FastifyRequest): Params {
    return new Params({ ...anyRecord(query), ...anyRecord(body), ...anyRecord(params) }, body)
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

  /** Missing counts as no. */
  yes(name: string): boolean {
    return yesNo(this.all[name]) ?? false
  }

  /** "lat" and "lon", in GCJ-02 as all positions that travel; missing unless both make sense. */
  position(): Gcj02 | undefined {
    const [lat, lng] = [this.number('lat'), this.number('lon')]
    const position = lat !== undefined && lng !== undefined && gcj02(lat, lng)
    return position && isValidPosition(position) ? position : undefined
  }

  /** Of a list that comes in pages, from 1. */
  page(): number {
    return clamp(this.whole('currentPage') ?? 1, 1, 1_000_000)
  }

  /** All fields through one reader: `params.read(record({ lat: number, lng: number }))`. */
  read<T>(reader: Reader<T>): T | undefined {
    return reader(this.all)
  }
}
