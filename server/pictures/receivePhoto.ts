import type { FastifyRequest } from 'fastify'
import type { ServerParts } from '../api'
import { askingBy, lineOf } from '../door/asking'
import { bytesOf } from '../door/Door'
import { largestPicture, type Owner } from './pictures'

/** Keeps a photo that somebody sends, unless he has sent too much: `read` is called only then. */
export async function receivePhoto(
  { door, pictures }: Pick<ServerParts, 'door' | 'pictures'>,
  request: FastifyRequest,
  owner: Owner,
  read: () => Promise<Buffer>,
) {
  const { ip } = request
  const leave = door.enter('photo', { ...owner, ip }, bytesOf(request, largestPicture))
  let kept = 0
  try {
    const file = await read()
    // A phone gives up after half a minute, so the tiles of all behind its line don't go first.
    const url = await pictures.save(file, owner, askingBy(request, `photos of ${owner.userId ?? lineOf(ip)}`))
    kept = file.length
    return { url }
  } finally {
    leave(kept)
  }
}
