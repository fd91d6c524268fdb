import { buffer } from 'node:stream/consumers'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { Passes } from '../passes'
import { largestPicture } from './pictures'
import { UploadTurns } from './UploadTurns'

/** Where an app puts a picture as bare bytes, under an address that it knows beforehand. */
export function signedUploads({ app, pictures, now }: Pick<ServerParts, 'app' | 'pictures' | 'now'>) {
  const passes = new Passes<{ name: string; userId: number }>(now)
  const turns = new UploadTurns()

  void app.register(async storage => {
    // The pass is looked at before anything is read.
    storage.addContentTypeParser('*', (_, payload, done) => done(null, payload))
    storage.put('/storage/:name', async ({ params, query, headers, raw }) => {
      try {
        const pass = passes.redeem((query as { pass?: string }).pass)
        if (pass?.name !== (params as { name: string }).name) refuse('上传凭证已失效，请重试', 403)
        const size = Number(headers['content-length'])
        if (!(size > 0)) refuse('没有收到图片', 400)
        if (size > largestPicture) refuse('图片太大，请缩小后重试', 413)
        return { url: await turns.run(pass.userId, async () => pictures.save(await buffer(raw), pass)) }
      } finally {
        // A phone whose file nobody reads to its end would see a broken line, and not the reason.
        raw.resume()
      }
    })
  })

  /** Of the same upload always the same address, however often the phone asks. */
  return (userId: number, uploadId?: string) => {
    const name = pictures.newName(userId, uploadId)
    return { uploadUrl: `/storage/${name}?pass=${passes.give({ name, userId })}`, imageUrl: `/files/${name}` }
  }
}
