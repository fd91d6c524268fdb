import { refuse, type ServerParts } from '../api'
import { signedUploads } from '../pictures/signedUploads'

export function publishRoutes(parts: ServerParts) {
  const { api } = parts
  const signUpload = signedUploads(parts)

  // What the phone says of place and time is for storage services that note it; ours keeps the picture alone.
  api.post('/v1/catch/generateSignedUrl', { signedIn: true }, ({ params, user }) => {
    if (params.text('path') !== 'fish-catch') refuse('图片路径有误')
    return signUpload(user.id, params.text('uploadId'))
  })
}
