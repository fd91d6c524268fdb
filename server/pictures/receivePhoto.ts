import type { FastifyRequest } from 'fastify'
import type { ServerParts } from '../api'
import { bytesOf } from '../door/Door'
import { largestPicture, type Owner } from './pictures'

/** Keeps a photo that somebody sends, unless he has sent too much: `read` is called only then. */
export async function receivePhoto(
  { door, pictures }: Pick<ServerParts, 'door' | 'pictures'>,
  request: FastifyRequest,
  owner: Owner,
  read: () => Promise<Buffer>,
) {
  const leave = door.enter('photo', { ...owner, ip: request.ip }, bytesOf(request, largestPicture))
  let kept = 0
  try {
    const file = await read()
    const url = await pictures.save(file, owner)
    kept = file.length
    return { url }
  } finally {
    leave(kept)
  }
}
