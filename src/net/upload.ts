import { anyRecord, record, text } from '../base/readers'
import { deployment } from '../platform/deployment'
import { serverCode } from '../shared/serverCode'
import { session } from '../store/session'
import { fetchData } from './answer'
import { apiGet } from './api'
import { ApiException, expectServer, failure, ImageHostException } from './errors'
import { type FilesReply, type SendOptions, sendFiles } from './sendFiles'

const readPass = record({ url: text, authorization: text, policy: text })
const readStored = record({ url: text })

interface UploadOptions extends SendOptions {
  /** The same for every try: our own server then gives the address of the first that has reached it. */
  uploadId?: string
}

/**
 * Puts a picture on the image host and gives its address. `source` is the file itself or a path under which
 * the web view can read it.
 */
export async function uploadFile(
  source: Blob | string,
  folder = 'users',
  { uploadId, ...options }: UploadOptions = {},
): Promise<string> {
  const file = typeof source === 'string' ? await readFile(source) : source
  const { signedIn } = session
  const pass = await fetchUploadPass(folder, options.signal)
  // The login has expired, and the user has not signed in again: the picture must not go up as a guest's.
  if (signedIn && !session.signedIn) throw new ApiException('请先登录', serverCode.loginNeeded)
  const form = new FormData()
  form.append('authorization', pass.authorization)
  form.append('policy', pass.policy)
  if (uploadId && deployment.ownServer) form.append('uploadId', uploadId)
  form.append('file', file, `picture.${endingOf(file)}`)
  const url = new URL(pass.url, deployment.imageHost).href
  const stored = readStored(uploadAnswer(await sendFiles(url, { body: form }, options)))
  if (!stored) throw new ImageHostException('上传响应缺少url', failure.incomplete)
  return deployment.imageHost + stored.url
}

/** By which a host may judge what it gets. */
const endingOf = ({ type }: Blob) => /^image\/(png|webp|gif)$/.exec(type)?.[1] ?? 'jpg'

/** What the host says of a picture that it has taken: any status but 200 is a refusal. */
export function uploadAnswer({ status, body }: FilesReply): unknown {
  expectServer({ status, body })
  if (status !== 200)
    throw new ImageHostException(`上传失败: HTTP ${status}`, status, text(anyRecord(body)?.msg))
  return body
}

async function fetchUploadPass(folder: string, signal?: AbortSignal) {
  const ask = (name: string) =>
    fetchData(
      apiGet(`/v1/getUpToken/${name}`, { fileName: 'test' }, { signal }),
      anyRecord,
      '获取上传凭证失败',
    )
  const data = await ask(folder).catch(error => {
    // Not every server knows every folder.
    if (folder !== 'users' && refusesFolder(error)) return ask('users')
    throw error
  })
  const pass = readPass(data)
  if (!pass) throw new ApiException('上传凭证字段缺失', failure.incomplete)
  return pass
}

const refusesFolder = (error: unknown) =>
  error instanceof ApiException && /图片路径有误|invalid path|path error|not support path/i.test(error.detail)

async function readFile(path: string): Promise<Blob> {
  try {
    const response = await fetch(path)
    if (response.ok) return await response.blob()
  } catch {
    // A vanished file fails like any other address that leads nowhere.
  }
  throw new ApiException(`文件不存在: ${path}`, failure.incomplete)
}
