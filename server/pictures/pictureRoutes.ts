import type { MultipartFile } from '@fastify/multipart'
import type { FastifyRequest } from 'fastify'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { OneTimeTokens } from '../OneTimeTokens'
import { receivePhoto } from './receivePhoto'
import type { NewSize } from './redrawn'

/** Tokens to upload one picture each, the upload itself, and the stored pictures in their sizes. */
export function pictureRoutes(parts: ServerParts) {
  const { api, app, pictures, now } = parts
  const tokens = new OneTimeTokens<{ policy: string; userId?: number }>(now)

  api.get('/v1/getUpToken/:folder', ({ params, user }) => {
    const folder = params.text('folder') ?? ''
    if (!/^[\w-]{1,40}$/.test(folder)) refuse('图片路径有误')
    const policy = Buffer.from(JSON.stringify({ folder })).toString('base64')
    const authorization = tokens.give({ policy, userId: user?.id })
    return { url: '/upload', authorization, policy }
  })

  app.post('/upload', async request => {
    const file = await fileOf(request)
    const upload = tokens.redeem(fieldOf(file, 'authorization'))
    if (!upload || upload.policy !== fieldOf(file, 'policy')) refuseLateUpload(file)
    const owner = { userId: upload.userId, uploadId: fieldOf(file, 'uploadId') || undefined }
    return receivePhoto(parts, request, owner, () => file.toBuffer()).catch(error => {
      file.file.resume()
      throw error
    })
  })

  app.get('/files/*', async (request, reply) => {
    const [name = '', ...style] = request.url.slice('/files/'.length).split(/[!?]/)
    const picture = (await pictures.read(name, sizeIn(style.join('/')))) ?? refuse('图片不存在', 404)
    // What its owner takes off must be gone, so no cache on the way may keep it.
    return reply
      .type('image/jpeg')
      .header('cache-control', 'private, max-age=31536000, immutable')
      .send(picture)
  })

  pictures.draw('angler', id => (/^\d{1,9}$/.test(id) ? ['avatar', Number(id)] : undefined))
  for (const name of ['pin.png', 'catchPoint.jpg'] as const) {
    app.get(`/common/map/dict/${name}`, async (_, reply) =>
      reply.type('image/png').send(await pictures.make(`mark ${name}`, ['mark', name])),
    )
  }
}

/** The image host's ways to ask for a smaller picture: "x500", "both/200x200" and "p200". */
function sizeIn(style: string): NewSize | undefined {
  const side = /[xp](200|500)$/.exec(style)?.[1]
  return side ? { shorter: Number(side), square: style.includes('both/') } : undefined
}

/** Reads the file to its end all the same, else the phone would see a broken line and not the reason. */
function refuseLateUpload({ file }: MultipartFile): never {
  file.resume()
  refuse('上传凭证已失效，请重试', 403)
}

/** The one file of a form. */
export async function fileOf(request: FastifyRequest): Promise<MultipartFile> {
  const file = await request.file().catch(error => {
    // What cannot be read as a form brings no status of its own.
    throw Object.assign(error, { statusCode: error.statusCode ?? 400 })
  })
  return file ?? refuse('没有收到图片', 400)
}

function fieldOf({ fields }: MultipartFile, name: string): string {
  const field = fields[name]
  return field && !Array.isArray(field) && field.type === 'field' ? String(field.value) : ''
}
