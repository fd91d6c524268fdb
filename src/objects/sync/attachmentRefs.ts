import { anyRecord, anyText, listOf } from '../../base/readers'
import { isOnPhone } from '../../media/picture'
import type { PushOperation } from '../../sync/syncApi'

type Sent = Pick<PushOperation, 'objectPayload'>

export const isRemote = (reference: string) => /^https?:\/\//i.test(reference)

const referencesOf = ({ objectPayload }: Sent) => listOf(anyText)(anyRecord(objectPayload)?.attachments) ?? []

/** Neither a photo on this phone nor one on the web; the server gets them as they are. */
export const unsupportedAttachmentRefs = (operation: Sent) =>
  referencesOf(operation).filter(each => each !== '' && !isOnPhone(each) && !isRemote(each))

/** For the log. */
export function attachmentSummary(operation: Sent): string {
  const all = referencesOf(operation)
  const [local, remote] = [all.filter(isOnPhone).length, all.filter(isRemote).length]
  const samples = unsupportedAttachmentRefs(operation).slice(0, 2)
  const counts = `attachments=${all.length} local=${local} remote=${remote} unsupported=${all.length - local - remote}`
  return samples.length > 0 ? `${counts} samples=${samples.join('|')}` : counts
}
