import { makeModel } from '../common/model'
import { map, type Reader, text, yesNo } from '../common/values'
import { phoneStorage, type TextStorage } from './storage'
import { WriteQueue } from './writeQueue'

/**
 * What the app remembers between runs, as texts under keys. Read once at the start; afterwards reading takes
 * no time and writing happens behind, in the order of the changes.
 */
class OpenStore {
  private texts?: Map<string, string>
  private storage: TextStorage = phoneStorage
  private readonly writes = new WriteQueue('保存设置失败')
  private opening?: Promise<void>
  /** Raised when a store is opened, so that every preference reads anew. */
  generation = 0

  constructor() {
    makeModel<this, 'texts' | 'storage' | 'writes' | 'opening'>(this, {
      texts: false,
      storage: false,
      writes: false,
      opening: false,
    })
  }

  open(storage: TextStorage): Promise<void> {
    this.opening ??= storage
      .readAll()
      .then(texts => this.opened(storage, texts))
      .finally(() => {
        this.opening = undefined
      })
    return this.opening
  }

  private opened(storage: TextStorage, texts: Map<string, string>) {
    this.storage = storage
    this.texts = texts
    this.generation++
  }

  read(key: string): string | undefined {
    return this.ready().get(key)
  }

  write(key: string, value: string): Promise<boolean> {
    this.ready().set(key, value)
    return this.writes.add(() => this.storage.write(key, value))
  }

  remove(key: string): Promise<boolean> {
    this.ready().delete(key)
    return this.writes.add(() => this.storage.remove(key))
  }

  private ready(): Map<string, string> {
    if (!this.texts) throw new Error('StorageService not initialized. Call StorageService.init() first.')
    return this.texts
  }
}

const store = new OpenStore()

export const openPreferences = (storage: TextStorage = phoneStorage) => store.open(storage)

/** For web pages of ours, who know the keys. */
export const storedText = (key: string) => store.read(key)

export const removeStoredText = (key: string) => store.remove(key)

/** One remembered thing: its key, what counts as valid, and what holds while nothing valid is stored. */
export class Preference<T> {
  /** Raised with every change, for whoever watches. */
  private version = 0
  private known?: { value: T | undefined; state: string }

  constructor(
    readonly key: string,
    private readonly reader: Reader<T>,
    private readonly fallback: T,
  ) {
    makeModel<this, 'reader' | 'fallback' | 'known' | 'read'>(this, {
      key: false,
      reader: false,
      fallback: false,
      known: false,
      read: false,
      get: false,
      stored: false,
    })
  }

  get(): T {
    return this.stored() ?? this.fallback
  }

  /** The value, or nothing when none is stored or it cannot be read. */
  stored(): T | undefined {
    const state = `${store.generation}.${this.version}`
    if (this.known?.state !== state) this.known = { value: this.read(), state }
    return this.known.value
  }

  set(value: T): Promise<boolean> {
    this.keepUnreadable()
    const written = store.write(this.key, typeof value === 'string' ? value : JSON.stringify(value))
    this.version++
    return written
  }

  remove(): Promise<boolean> {
    this.keepUnreadable()
    const removed = store.remove(this.key)
    this.version++
    return removed
  }

  private read(): T | undefined {
    const kept = store.read(this.key)
    if (kept === undefined) return undefined
    return this.reader(kept) ?? this.reader(parsed(kept))
  }

  /** A text of another version or a damaged one is put aside, never written over. */
  private keepUnreadable() {
    const kept = store.read(this.key)
    if (kept !== undefined && this.read() === undefined) void store.write(`${this.key}.unreadable`, kept)
  }
}

function parsed(kept: string): unknown {
  try {
    return JSON.parse(kept)
  } catch {
    return undefined
  }
}

export function preference<T>(key: string, reader: Reader<T>, fallback: T): Preference<T>
export function preference<T>(key: string, reader: Reader<T>): Preference<T | undefined>
export function preference<T>(key: string, reader: Reader<T>, fallback?: T): Preference<T | undefined> {
  return new Preference<T | undefined>(key, reader, fallback)
}

const webAddress = map(text, address => (/^https?:\/\/[^\s]+$/i.test(address) ? address : undefined))

/** Ids and tokens travel in headers, which take nothing else. */
export const headerWord = map(text, word => (/^[!-~]+$/.test(word) ? word : undefined))

/** Keys that belong to no single feature. A feature's own stand in its folder, made by `preference`, too. */
export const preferences = {
  privacyAgreed: preference('privacy_agreed', yesNo, false),
  apiBaseUrl: preference('api_base_url', webAddress),
  hasPushPermission: preference('hasPushPermission', yesNo, false),
  appChannel: preference('app_channel', text),
  pushClientId: preference('clientId', headerWord),
}
