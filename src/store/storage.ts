/*
 * Gives one way to keep texts by key, over the Capacitor preferences or over a map in memory.
 * Reading takes everything at once, while writing and removing go key by key.
 */
import { Preferences } from '@capacitor/preferences'

/** Where small texts are kept between runs: the phone's preferences, or the browser's local storage. */
export interface TextStorage {
  readAll(): Promise<Map<string, string>>
  write(key: string, text: string): Promise<void>
  remove(key: string): Promise<void>
}

export const phoneStorage: TextStorage = {
  async readAll() {
    const { keys } = await Preferences.keys()
    const entries = await Promise.all(
      keys.map(async key => [key, (await Preferences.get({ key })).value] as const),
    )
    // A key that has gone since `keys` answered has the value null and is left out.
    return new Map(entries.filter((entry): entry is [string, string] => entry[1] !== null))
  },
  write: (key, value) => Preferences.set({ key, value }),
  remove: key => Preferences.remove({ key }),
}

export function memoryStorage(
  texts: Record<string, string> = {},
): TextStorage & { texts: Map<string, string> } {
  const kept = new Map(Object.entries(texts))
  return {
    texts: kept,
    // A copy, so later writes do not change what was read.
    readAll: async () => new Map(kept),
    write: async (key, text) => void kept.set(key, text),
    remove: async key => void kept.delete(key),
  }
}
