import { makeObservable, type ObservableMap, observable, observableRef, runInAction } from 'mobx'
import { jsonText, map, type Reader, text, yesNo } from '../base/readers'
import { whileItHasApp } from '../platform/oneWindow'
import { phoneStorage, type TextStorage } from './storage'
import { WriteQueue } from './WriteQueue'

/**
 * What the app remembers between runs, as texts under keys. Read once at the start; afterwards reading takes
 * no time, and changes are written in the background in their order.
 */
class OpenStore {
  private texts?: ObservableMap<string, string> = undefined
  private storage: TextStorage = phoneStorage
  private readonly writes = new WriteQueue('保存设置失败')

  constructor() {
    makeObservable<this, 'texts'>(this, { texts: observableRef })
  }

  async open(storage: TextStorage) {
    const texts = await storage.readAll()
    runInAction(() => {
      this.storage = storage
      this.texts = observable.map(texts, { deep: false })
    })
  }

  read(key: string): string | undefined {
    return this.ready().get(key)
  }

  write(key: string, text: string): Promise<boolean> {
    runInAction(() => this.ready().set(key, text))
    return this.change(() => this.storage.write(key, text))
  }

  remove(key: string): Promise<boolean> {
    runInAction(() => this.ready().delete(key))
    return this.change(() => this.storage.remove(key))
  }

  removeOf(owner: string) {
    const own = [...this.ready().keys()].filter(key => key.endsWith(`@${owner}`))
    return Promise.all(own.map(key => this.remove(key)))
  }

  async areKept(): Promise<boolean> {
    return (await this.storage.readAll()).size > 0
  }

  private change(write: () => Promise<void>) {
    return this.writes.add(() => whileItHasApp().then(write))
  }

  private ready(): ObservableMap<string, string> {
    if (!this.texts) throw new Error('StorageService not initialized. Call StorageService.init() first.')
    return this.texts
  }
}

const store = new OpenStore()

export const openPreferences = (storage: TextStorage = phoneStorage) => store.open(storage)

/** For web pages of ours, who know the keys. */
export const storedText = (key: string) => store.read(key)

/** Whether anything is still stored. */
export const arePreferencesKept = () => store.areKept()

/** All that belongs to one account alone: its name ends their keys. */
export const removeTextsOf = (owner: string) => store.removeOf(owner)

/** One remembered thing: its key, what counts as valid, and what holds while nothing valid is stored. */
export class Preference<T> {
  /** What the stored text was last read as. */
  private known?: { text?: string; value: T | undefined }

  constructor(
    readonly key: string,
    private readonly reader: Reader<T>,
    private readonly fallback: T,
  ) {}

  get(): T {
    return this.stored() ?? this.fallback
  }

  /** The value, or nothing when none is stored or it cannot be read. */
  stored(): T | undefined {
    const text = store.read(this.key)
    if (!this.known || this.known.text !== text) this.known = { text, value: this.readText(text) }
    return this.known.value
  }

  set(value: T): Promise<boolean> {
    return store.write(this.key, typeof value === 'string' ? value : JSON.stringify(value))
  }

  remove(): Promise<boolean> {
    return store.remove(this.key)
  }

  private readText(text: string | undefined): T | undefined {
    return text === undefined ? undefined : (this.reader(text) ?? jsonText(this.reader)(text))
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
