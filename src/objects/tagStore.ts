import {
  anyText,
  optional,
  orElse,
  type RecordOf,
  record,
  recordWriter,
  text,
  wholeNumber,
} from '../base/readers'
import { RecordList } from '../store/RecordList'

const fields = {
  id: text,
  name: orElse(anyText, ''),
  color: optional(anyText),
  createdAt: orElse(wholeNumber, 0),
  updatedAt: orElse(wholeNumber, 0),
  deletedAt: optional(wholeNumber),
}

/** Objects carry tags by their ids. Tags come from the server; this app only keeps them. */
type MapTag = RecordOf<typeof fields>

export const mapTags = new RecordList<MapTag>('mapTagsV1', {
  read: record(fields),
  write: recordWriter(fields),
})
