import { readWgs84 } from '../../base/coordinates'
import { flat, listOf, moment, number, optional, record, text } from '../../base/readers'
import { thumbnailUrl200 } from '../../common/imageUrl'
import { deployment } from '../../platform/deployment'
import { pickImages } from '../../platform/imagePicker'
import { askStandIn, simulatedPhone } from '../../sdks/standIn'
import { type AddedPhoto, listedPhoto } from './listedPhoto'
import { allPhotos, type LibraryPhoto, type PhotoLibrary, photosOfPage } from './PhotoLibrary'

const readSample = record({
  address: text,
  name: text,
  album: text,
  width: number,
  height: number,
  takenAt: moment,
  position: optional(flat(readWgs84)),
})

type Listed = LibraryPhoto & { album: string }

/** Sample photos that the server draws. Where it has none, the library holds only what the user has added. */
async function samples(): Promise<Listed[]> {
  if (simulatedPhone.get().photos === 'none') return []
  const answer = await askStandIn('photos').catch(() => undefined)
  return (listOf(readSample)(answer?.photos) ?? []).map(({ address, ...photo }) => ({
    ...photo,
    id: address,
  }))
}

/** The id of a sample is its address. */
const isSample = ({ id }: LibraryPhoto) => id.startsWith('/')

/** What the user has added or saved since the app was opened, the newest first. */
const added: AddedPhoto[] = []

const addedPhoto = ({ id }: LibraryPhoto) => added.find(photo => photo.id === id)

const everyPhoto = async (): Promise<Listed[]> => [...added, ...(await samples())]

async function thumbnailOfAdded(photo: LibraryPhoto): Promise<string> {
  const thumbnail = addedPhoto(photo)?.thumbnail
  if (!thumbnail) throw new Error('图片已损坏或格式不支持')
  return thumbnail
}

async function file(photo: LibraryPhoto): Promise<Blob> {
  const answer = isSample(photo) ? await fetch(deployment.imageHost + photo.id) : undefined
  const found = answer?.ok ? await answer.blob() : addedPhoto(photo)?.file
  if (!found) throw new Error('图片已不在相册中')
  return found
}

/**
 * Plays the phone's albums in a browser, where no page may list a computer's photos. It holds samples and what the user
 * adds or saves, and says that its access is limited, as it is.
 */
export const browserLibrary: PhotoLibrary = {
  settingsGiveAll: false,
  access: async () => (simulatedPhone.get().photos === 'denied' ? 'denied' : 'limited'),
  askAccess: () => browserLibrary.access(),
  async albums() {
    const photos = await everyPhoto()
    if (photos.length === 0) return []
    const names = [...new Set(photos.map(({ album }) => album))]
    return [
      { id: allPhotos, name: 'All photos', count: photos.length },
      ...names.map(name => ({
        id: name,
        name,
        count: photos.filter(({ album }) => album === name).length,
      })),
    ]
  },
  async photos(albumId, page, withVideos = false) {
    const photos = (await everyPhoto()).filter(
      ({ album, seconds }) =>
        (albumId === allPhotos || album === albumId) && (withVideos || seconds === undefined),
    )
    return photos.slice((page - 1) * photosOfPage, page * photosOfPage)
  },
  thumbnail: async photo =>
    isSample(photo) ? thumbnailUrl200(deployment.imageHost + photo.id) : thumbnailOfAdded(photo),
  file,
  readable: file,
  async chooseMore(withVideos) {
    for (const picked of await pickImages({ source: 'library', several: true, withVideos }))
      added.unshift(await listedPhoto(picked, '已添加'))
    return true
  },
  /** Plays the system's settings, where the user allows what he has refused. */
  async openSettings() {
    const { photos, ...phone } = simulatedPhone.get()
    if (photos === 'denied') simulatedPhone.set(phone)
    return photos === 'denied'
  },
  async save(picture) {
    added.unshift(await listedPhoto(picture, 'Ostrelle'))
  },
}
