import { askChoice } from '../common/popups/dialogs'
import { showLoadingOverlay, showToast } from '../common/popups/toast'
import { push } from '../navigation/stack'
import { pickImages } from '../platform/imagePicker'
import { askForMotion } from '../platform/orientation'
import { photoCameraPage, photoGalleryPage } from './pages'
import { type PhotoInfo, photoInHand, tellUnreadable } from './photoInfo'
import { hasAlbums } from './photoLibrary'

/**
 * Gives each photo as soon as it is in hand, and says before when some have been chosen. A chooser of the system's
 * may give more than asked.
 */
type PhotoSource = (most: number, chosen: () => void) => AsyncIterable<PhotoInfo>

async function* inHand(choosing: File[] | Promise<File[]>) {
  const unreadable: string[] = []
  let reason: unknown
  for (const file of await choosing) {
    const photo = await photoInHand(file).catch(error => {
      reason = error
    })
    if (photo) yield photo
    else unreadable.push(file.name)
  }
  if (unreadable.length > 0) tellUnreadable(unreadable, reason)
}

async function pick(choice: Parameters<typeof pickImages>[0], chosen: () => void) {
  const files = await pickImages(choice)
  if (files.length > 0) chosen()
  return files
}

export const systemCamera: PhotoSource = (_, chosen) => inHand(pick({ source: 'camera' }, chosen))
export const systemAlbum: PhotoSource = (most, chosen) =>
  inHand(pick({ source: 'library', several: most > 1 }, chosen))

export async function* appCamera(_: number, chosen: () => void) {
  askForMotion()
  const photo = await push(photoCameraPage)
  if (!photo) return
  chosen()
  yield* inHand([photo])
}

/** The phone's albums with their places. No page of a browser may list them: there the system's chooser opens. */
export async function* appGallery(most: number, chosen: () => void) {
  if (hasAlbums()) yield* (await push(photoGalleryPage, { most })) ?? []
  else yield* systemAlbum(most, chosen)
}

/** The same for a page that goes on with all of them at once; nothing when none was chosen. */
export async function choosePhotosFromAlbums(most: number): Promise<PhotoInfo[] | undefined> {
  const photos: PhotoInfo[] = []
  let isRead = () => {}
  const chosen = () => {
    isRead = showLoadingOverlay('正在读取照片...')
  }
  try {
    for await (const photo of appGallery(most, chosen)) photos.push(photo)
  } finally {
    isRead()
  }
  if (photos.length > most) showToast(`一次最多选择${most}张图片`)
  return photos.length > 0 ? photos.slice(0, most) : undefined
}

/** What a form says of the photos that it takes. */
export interface PhotoForm {
  most: number
  /** What the user reads when there are so many. */
  full?: string
  /** By the names that the user chooses from, if there are several. */
  sources: Record<string, PhotoSource>
}

/** Asks where the photos come from, if there are several sources, and lets the user choose them there. */
export async function* choosePhotos(sources: PhotoForm['sources'], most: number, chosen = () => {}) {
  const choices = Object.entries(sources).map(([label, value]) => ({ label, value }))
  const choose = choices.length === 1 ? choices[0]!.value : await askChoice(choices)
  if (choose) yield* choose(most, chosen)
}
