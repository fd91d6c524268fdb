import type { ServerParts } from '../api'
import { phonePhotos } from '../samples/album/phonePhotos'

/** The photo library of the phone that a browser plays. */
export function phonePhotoRoutes({ app, pictures, now }: ServerParts) {
  app.get('/stand-in/phone', () => ({ isPlayed: true }))
  app.get('/stand-in/photos', () => ({ photos: phonePhotos(now()) }))
  pictures.draw('photo', name => {
    const [, number, takenAt] = /^(\d{1,4})-(\d{9,10})$/.exec(name) ?? []
    return number ? ['photo', Number(number), Number(takenAt)] : undefined
  })
}
