/*
 * Keeps answers about tide days in two places: a small index in the preferences, and the JSON of
 * each day in a large store under the key that its index entry names. Both keep and find end in
 * write, which drops expired and surplus entries together with their payloads. A find changes the
 * index as well, since it marks the day as used, so all of this runs through one queue.
 */
import {
  anyRecord,
  jsonText,
  type LooseRecord,
  listOf,
  number,
  orElse,
  record,
  text,
  textOrEmpty,
  wholeNumber,
} from '../../base/readers'
import { addDays, dayFromKey } from '../../common/days'
import type { Known } from '../../common/loading/LoadState'
import { trueNow } from '../../net/serverClock'
import { logError } from '../../platform/log'
import { LargeStore } from '../../store/database'
import { preference } from '../../store/preferences'

/** Times in milliseconds since 1970. */
const readEntry = record({
  entryId: text,
  stationNo: textOrEmpty,
  stationName: textOrEmpty,
  date: textOrEmpty,
  payloadKey: textOrEmpty,
  savedAt: orElse(wholeNumber, 0),
  expireAt: orElse(wholeNumber, 0),
  lastAccessAt: orElse(wholeNumber, 0),
  hitCount: orElse(wholeNumber, 0),
  sizeBytes: orElse(wholeNumber, 0),
})
type Entry = NonNullable<ReturnType<typeof readEntry>>

/**
 * An index that lacks a field is still usable: the limit falls back to 120 days, the list to an
 * empty one.
 */
const readIndex = record({
  version: orElse(number, 1),
  maxEntries: orElse(wholeNumber, 120),
  entries: orElse(listOf(readEntry), []),
})
type Index = NonNullable<ReturnType<typeof readIndex>>

const indexPreference = preference<Index>('offline_tide_index_v1', readIndex, {
  version: 1,
  maxEntries: 120,
  entries: [],
})

/** The days of tide stations that were seen, for when there is no network. */
export class TideStore {
  /** One change after the other, so that none writes over another's index. */
  private last: Promise<unknown> = Promise.resolve()

  constructor(
    private readonly payloads: Pick<LargeStore<string>, 'get' | 'set' | 'remove'>,
    private readonly now: () => number = trueNow,
  ) {}

  /**
   * Replaces what was kept for the same station and day, and starts its count of hits anew.
   */
  keep(stationNo: string, date: string, payload: LooseRecord): Promise<void> {
    return this.inTurn(async () => {
      const entryId = idOf(stationNo, date)
      const json = JSON.stringify(payload)
      const entry: Entry = {
        entryId,
        stationNo,
        stationName: text(payload.stationName) ?? '',
        date,
        payloadKey: `offline_tide_${entryId}`,
        savedAt: this.now(),
        expireAt: expiryOf(date),
        lastAccessAt: this.now(),
        hitCount: 0,
        sizeBytes: new Blob([json]).size,
      }
      // Before the index, so that no entry names a payload that isn't stored yet. If this fails,
      // the index stays as it was.
      await this.payloads.set(entry.payloadKey, json)
      const index = indexPreference.get()
      await this.write(index, [entry, ...index.entries.filter(each => each.entryId !== entryId)])
    })
  }

  /**
   * Gives the payload with the time at which it was saved, not that of its last use. An expired
   * entry counts as missing, even while it still stands in the index.
   */
  find(stationNo: string, date: string): Promise<Known<LooseRecord> | undefined> {
    return this.inTurn(async () => {
      const index = indexPreference.get()
      const entry = index.entries.find(
        each => each.entryId === idOf(stationNo, date) && each.expireAt >= this.now(),
      )
      if (!entry) return undefined
      const payload = jsonText(anyRecord)(await this.payloads.get(entry.payloadKey))
      if (!payload) logError(`[OfflineTide] 读取离线数据失败 station=${stationNo}`)
      const used = { ...entry, hitCount: entry.hitCount + 1, lastAccessAt: this.now() }
      // Compared by identity, not by id: another entry with the same id stays.
      const others = index.entries.filter(each => each !== entry)
      // An entry whose payload can't be read is left out, and write then removes that payload,
      // too.
      await this.write(index, payload ? [used, ...others] : others)
      return payload && { value: payload, time: new Date(entry.savedAt) }
    })
  }

  /** Removes expired days, and beyond the limit those that were not looked at for longest. */
  private async write(index: Index, entries: Entry[]) {
    // Filter makes a new array, so sorting leaves the caller's alone. At least one entry stays,
    // even with a limit of 0.
    const kept = entries
      .filter(entry => entry.expireAt >= this.now())
      .sort((a, b) => b.lastAccessAt - a.lastAccessAt)
      .slice(0, Math.max(1, index.maxEntries))
    // By payload key, not by entry: a day that is kept again has a new entry but the same key, and
    // its fresh payload would otherwise be deleted below.
    const needed = new Set(kept.map(entry => entry.payloadKey))
    // The index goes first. If the removal then breaks off, a payload is left over, but no entry
    // points to nothing.
    await indexPreference.set({ ...index, entries: kept })
    for (const { payloadKey } of index.entries) {
      if (!needed.has(payloadKey)) await this.payloads.remove(payloadKey)
    }
  }

  /**
   * The caller still gets a step's failure through the returned promise. The queue holds a copy
   * that swallows it, or one failed step would keep all later ones from running.
   */
  private inTurn<T>(step: () => Promise<T>): Promise<T> {
    const done = this.last.then(step)
    this.last = done.catch(() => undefined)
    return done
  }
}

const idOf = (stationNo: string, date: string) => `${stationNo}|${date}`

/** The page also offers yesterday, so a day is kept until the next one ends. */
const expiryOf = (date: string) => addDays(dayFromKey(date) ?? new Date(0), 2).getTime()

/**
 * The queue belongs to the instance, and a second one would write the same index out of turn.
 */
export const tideStore = new TideStore(new LargeStore<string>('tideDays'))
