import type { MultipartFile } from '@fastify/multipart'
import { refuse, type ServerParts } from '../api'
import { Passes } from '../passes'
import { drawAvatar } from '../world/avatars'
import { marks } from '../world/marks'

/** Passes to upload one picture each, the upload itself, and the stored pictures in their sizes. */
export function pictureRoutes({ api, app, pictures, now }: ServerParts) {
  const passes = new Passes<{ policy: string; userId?: number }>(now)

  api.get('/v1/getUpToken/:folder', ({ params, user, request }) => {
    const folder = params.text('folder') ?? ''
    if (!/^[\w-]{1,40}$/.test(folder)) refuse('图片路径有误')
    const policy = Buffer.from(JSON.stringify({ folder })).toString('base64')
    const authorization = passes.give({ policy, userId: user?.id })
    return { url: `${request.protocol}://${request.host}/upload`, authorization, policy }
  })

  app.post('/upload', async request => {
    const file = (await request.file()) ?? refuse('没有收到图片', 400)
    const pass = passes.take(fieldOf(file, 'authorization'))
    if (!pass || pass.policy !== fieldOf(file, 'policy')) refuse('上传凭证已失效，请重试', 403)
    return { url: await pictures.save(await file.toBuffer(), pass.userId) }
  })

  app.get('/files/*', async (request, reply) => {
    const [name = '', ...style] = request.url.slice('/files/'.length).split(/[!?]/)
    const { side, square } = sizeIn(style.join('/'))
    const picture = (await pictures.read(name, side, square)) ?? refuse('图片不存在', 404)
    return reply
      .type('image/jpeg')
      .header('cache-control', 'public, max-age=31536000, immutable')
      .send(picture)
  })

  pictures.draw('angler', name => drawAvatar(Number(name)))
  for (const [name, draw] of Object.entries(marks)) {
    app.get(`/common/map/dict/${name}`, (_, reply) => reply.type('image/png').send(draw()))
  }
}

/** The image host's ways to ask for a smaller picture: "x500", "both/200x200" and "p200". */
function sizeIn(style: string) {
  const side = Number(/[xp](200|500)$/.exec(style)?.[1])
  return { side: side || undefined, square: style.includes('both/') }
}

function fieldOf({ fields }: MultipartFile, name: string): string {
  const field = fields[name]
  return field && !Array.isArray(field) && field.type === 'field' ? String(field.value) : ''
}
