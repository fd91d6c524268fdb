import { anyRecord, anyText, type LooseRecord, type Reader, text, wholeNumber } from '../../base/values'
import {
  isDefaultFolder,
  type MapFolder,
  mapFolders,
  readMapFolder,
  writeMapFolder,
} from '../../store/folderStore'
import type { RecordList } from '../../store/RecordList'
import type { RecordWrite } from '../../store/writeRecords'
import { deletionIn, updateTimeIn } from '../../sync/cloudRecord'
import type { PushEntry } from '../../sync/pushChanges'
import type { PushOperation } from '../../sync/syncApi'
import { noteOf, putNote } from '../../sync/syncNotes'
import { type MapTag, mapTags, readMapTag, writeMapTag } from '../tagStore'

interface Entry {
  id: string
  createdAt: number
  updatedAt: number
  deletedAt?: number
}

interface Kind<T extends Entry> {
  word: 'folder' | 'tag'
  list: RecordList<T>
  read: Reader<T>
  write(entry: T): LooseRecord
  unnamed: string
  /** Every phone makes its own, which must not undo what the user has made of another's. */
  madeByItself?(entry: T): boolean
}

/** Folders or tags on their way between the phones: each travels whole, and of two changes the later one holds. */
class CloudCatalogue<T extends Entry> {
  readonly entityType: 'map_folder' | 'map_tag'
  private readonly payloadKey: 'folderPayload' | 'tagPayload'

  constructor(private readonly kind: Kind<T>) {
    this.entityType = `map_${kind.word}`
    this.payloadKey = `${kind.word}Payload`
  }

  toPush(): PushEntry[] {
    return this.kind.list.items.filter(entry => this.isUnsent(entry)).map(entry => this.entryOf(entry))
  }

  /** The server knows an entry as it is when it has taken the change of this time. */
  private isUnsent(entry: T): boolean {
    const taken = wholeNumber(noteOf(this.subjectOf(entry.id)))
    return taken === undefined ? !this.kind.madeByItself?.(entry) : taken !== entry.updatedAt
  }

  private subjectOf = (id: string) => `${this.entityType} ${id}`

  private entryOf(entry: T): PushEntry {
    const { id, updatedAt, deletedAt } = entry
    const { word } = this.kind
    const operation: PushOperation = {
      opId: `${word}_${id}_${updatedAt}`,
      opType: `${word}_${deletedAt === undefined ? 'upsert' : 'delete'}`,
      ...{ entityType: this.entityType, localId: id, remoteId: null },
      [this.payloadKey]: this.kind.write(entry),
    }
    const subject = this.subjectOf(id)
    return { operation, subject, taken: write => putNote(write, subject, updatedAt), refused: () => {} }
  }

  /** A change that the server reports. One that was made here later stays, and goes out with the next backup. */
  take(write: RecordWrite, change: LooseRecord) {
    const payload = anyRecord(change[this.payloadKey])
    if (!payload) throw new Error(`pull_change_missing_${this.payloadKey}`)
    const id = text(payload.id) ?? text(change.localId) ?? text(change.remoteId)
    if (!id) return
    const updatedAt = updateTimeIn(change, payload)
    const here = this.kind.list.get(id)
    if (here && here.updatedAt > updatedAt && this.isUnsent(here)) return
    const entry = this.kind.read({
      ...payload,
      ...{ id, updatedAt, deletedAt: deletionIn(change, payload) || undefined },
      name: anyText(payload.name) ?? this.kind.unnamed,
      createdAt: wholeNumber(payload.createdAt) ?? updatedAt,
    })
    if (!entry) return
    write.put(this.kind.list, entry)
    putNote(write, this.subjectOf(id), updatedAt)
  }
}

export const cloudFolders = new CloudCatalogue<MapFolder>({
  word: 'folder',
  ...{ list: mapFolders, read: readMapFolder, write: writeMapFolder },
  unnamed: '未命名文件夹',
  madeByItself: ({ id, createdAt, updatedAt }) => isDefaultFolder(id) && createdAt === updatedAt,
})

export const cloudTags = new CloudCatalogue<MapTag>({
  word: 'tag',
  ...{ list: mapTags, read: readMapTag, write: writeMapTag },
  unnamed: '未命名标签',
})
