import type { Reader } from '../base/readers'
import { type Preference, preference } from './preferences'
import { callerNow } from './session'

/**
 * Remembered for whoever is signed in, and shown to nobody else. What a guest has there goes when somebody signs in.
 */
export class OwnPreference<T> {
  private readonly known = new Map<string, Preference<T>>()

  constructor(
    private readonly key: string,
    private readonly reader: Reader<T>,
    private readonly fallback: T,
  ) {}

  get(): T {
    return this.own.get()
  }

  set(value: T): Promise<boolean> {
    return this.own.set(value)
  }

  private get own(): Preference<T> {
    const key = `${this.key}@${callerNow()}`
    const own = this.known.get(key) ?? preference(key, this.reader, this.fallback)
    this.known.set(key, own)
    return own
  }
}
