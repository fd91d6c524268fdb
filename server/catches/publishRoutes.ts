import { convertCoordinates } from '../../src/common/coordinates'
import { refuse, type ServerParts } from '../api'
import { signedUploads } from '../pictures/signedUploads'

export function publishRoutes(parts: ServerParts) {
  const { api, quickCatches } = parts
  const signUpload = signedUploads(parts)

  api.post('/v1/catch/generateSignedUrl', { signedIn: true }, ({ params, user }) => {
    if (params.text('path') !== 'fish-catch') refuse('图片路径有误')
    const signed = signUpload(user.id, params.text('uploadId'))
    const position = params.position()
    // A quick record tells nothing of place and time but here, and the time in seconds.
    quickCatches.notePhoto(signed.imageUrl, {
      position: position && convertCoordinates(position, 'wgs84'),
      takenAt: params.time('fishTime'),
    })
    return signed
  })
}
