import { buffer } from 'node:stream/consumers'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { OneTimeTokens } from '../OneTimeTokens'
import { largestPicture } from './pictures'
import { UploadTurns } from './UploadTurns'

/** Where an app puts a picture as bare bytes, under an address that it knows beforehand. */
export function signedUploads({ app, pictures, now }: Pick<ServerParts, 'app' | 'pictures' | 'now'>) {
  const tokens = new OneTimeTokens<{ name: string; userId: number; uploadId?: string }>(now)
  const turns = new UploadTurns(now)

  void app.register(async storage => {
    // The token is looked at before anything is read.
    storage.addContentTypeParser('*', (_, payload, done) => done(null, payload))
    storage.put('/storage/:name', async ({ params, query, headers, raw, ip }) => {
      try {
        const upload = tokens.redeem((query as { token?: string }).token)
        if (upload?.name !== (params as { name: string }).name) refuse('上传凭证已失效，请重试', 403)
        const size = Number(headers['content-length'])
        if (!(size > 0)) refuse('没有收到图片', 400)
        if (size > largestPicture) refuse('图片太大，请缩小后重试', 413)
        const sender = { userId: upload.userId, ip }
        return { url: await turns.run(sender, async () => pictures.save(await buffer(raw), upload)) }
      } finally {
        // A phone whose file nobody reads to its end would see a broken line, and not the reason.
        raw.resume()
      }
    })
  })

  /** Of the same upload always the same address, however often the phone asks. */
  return (userId: number, uploadId?: string) => {
    const name = pictures.newName(userId, uploadId)
    return {
      uploadUrl: `/storage/${name}?token=${tokens.give({ name, userId, uploadId })}`,
      imageUrl: `/files/${name}`,
    }
  }
}
