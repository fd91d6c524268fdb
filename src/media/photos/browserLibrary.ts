import { readWgs84 } from '../../base/coordinates'
import { flat, listOf, moment, number, optional, record, text } from '../../base/readers'
import { thumbnailUrl200 } from '../../common/imageUrl'
import { deployment } from '../../platform/deployment'
import { pickImages } from '../../platform/imagePicker'
import { askStandIn, simulatedPhone } from '../../sdks/standIn'
import { type AddedPhoto, keepPhoto, listedPhoto, savedPhotos } from './addedPhotos'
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

/** Sample photos that the server draws. Where it has none, the library holds only what lies in this browser. */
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

/** What the user has added to an open gallery. The next one begins without it. */
let chosen: AddedPhoto[] = []

const addedPhotos = async () => [...chosen, ...(await savedPhotos())].sort((a, b) => b.addedAt - a.addedAt)

const addedPhoto = async (id: string) => (await addedPhotos()).find(photo => photo.id === id)

const everyPhoto = async (): Promise<Listed[]> => [...(await addedPhotos()), ...(await samples())]

/** By id, for as long as the gallery is open. */
const thumbnails = new Map<string, string>()

async function thumbnailOfAdded(id: string): Promise<string> {
  const known = thumbnails.get(id)
  if (known) return known
  const thumbnail = (await addedPhoto(id))?.thumbnail
  if (!thumbnail) throw new Error('图片已损坏或格式不支持')
  const address = URL.createObjectURL(thumbnail)
  thumbnails.set(id, address)
  return address
}

async function file(photo: LibraryPhoto): Promise<Blob> {
  const answer = isSample(photo) ? await fetch(deployment.imageHost + photo.id) : undefined
  const found = answer?.ok ? await answer.blob() : (await addedPhoto(photo.id))?.file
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
    isSample(photo) ? thumbnailUrl200(deployment.imageHost + photo.id) : thumbnailOfAdded(photo.id),
  file,
  readable: file,
  async chooseMore(withVideos) {
    for (const picked of await pickImages({ source: 'library', several: true, withVideos }))
      chosen.push(await listedPhoto(picked, '已添加'))
    return true
  },
  forgetChosen() {
    chosen = []
    for (const address of thumbnails.values()) URL.revokeObjectURL(address)
    thumbnails.clear()
  },
  /** Plays the system's settings, where the user allows what he has refused. */
  async openSettings() {
    const { photos, ...phone } = simulatedPhone.get()
    if (photos === 'denied') simulatedPhone.set(phone)
    return photos === 'denied'
  },
  save: picture => keepPhoto(picture, 'Ostrelle'),
}
