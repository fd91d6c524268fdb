import { anyRecord, record, text } from '../base/readers'
import { fetchData } from '../net/answer'
import { apiRequest } from '../net/api'
import { ApiException, failure } from '../net/errors'
import { type SendOptions, sendFiles } from '../net/sendFiles'
import { uploadAnswer } from '../net/upload'
import { deployment, forOwnServer } from '../platform/deployment'

/**
 * Stored with a catch's photo. Whoever has the photo's address can read it, too, also when the catch is hidden later: so
 * nothing there tells the place.
 */
interface AboutCatchPhoto {
  /** The same for every try, so that the storage keeps one picture. */
  uploadId?: string
  /** Milliseconds from the form, seconds from a quick record: as the server tells them apart. */
  fishTime?: number
}

const readAddresses = record({ uploadUrl: text, imageUrl: text })

/** Puts a redrawn photo (`PhotoInfo.file`) where the server says, and gives its address as the server knows it. */
export async function uploadCatchPhoto(
  file: Blob,
  { uploadId, fishTime }: AboutCatchPhoto = {},
  options: SendOptions = {},
): Promise<string> {
  const about = fishTime === undefined ? {} : { fishTime: String(fishTime) }
  const asked = { path: 'fish-catch', ...about, ...forOwnServer({ uploadId }) }
  const answer = apiRequest('/v1/catch/generateSignedUrl', asked, { signal: options.signal })
  const addresses = readAddresses(await fetchData(answer, anyRecord, '获取上传地址失败'))
  if (!addresses) throw new ApiException('上传地址响应缺失', failure.incomplete)
  // The address was signed for exactly this note.
  const notes = Object.entries(about).map(([name, value]) => [`x-oss-meta-${name.toLowerCase()}`, value])
  const headers = { 'Content-Type': 'image/jpeg', ...Object.fromEntries(notes) }
  const url = new URL(addresses.uploadUrl, deployment.imageHost).href
  uploadAnswer(await sendFiles(url, { body: file, headers }, options))
  return addresses.imageUrl
}
