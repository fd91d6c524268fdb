import { observable, runInAction } from 'mobx'
import { anyRecord, isTrue, listOf, type RecordOf, record, text, wholeNumber } from '../base/readers'
import { RecordList } from '../store/RecordList'

const fields = {
  /** That of the draft. */
  id: text,
  at: wholeNumber,
  /** The list of the form's drafts, and the form's id there. */
  list: text,
  formId: text,
  /** As in a `Delivery`. */
  name: text,
  done: text,
  failed: text,
  form: anyRecord,
  /** References to photos, and addresses of those that the record had already. */
  photos: listOf(text),
  /** Nobody was signed in. */
  isGuests: isTrue,
}
export type HandedOver = RecordOf<typeof fields>

/** Forms whose way to the server has no end yet. One that the system has broken off with the app goes on at the next start. */
export const handedOver = new RecordList<HandedOver>('handed_over_forms', { read: record(fields) })

const underWay = observable.set<string>()

/** Sent by the page itself, or by what goes on after it. */
export const isUnderWay = ({ id }: HandedOver) => underWay.has(id)

export async function whileUnderWay<T>(id: string, send: () => Promise<T>): Promise<T> {
  runInAction(() => underWay.add(id))
  try {
    return await send()
  } finally {
    runInAction(() => underWay.delete(id))
  }
}
