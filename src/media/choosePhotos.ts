import { askChoice } from '../common/popups/dialogs'
import { push } from '../navigation/stack'
import { pickImages } from '../platform/imagePicker'
import { photoCameraPage, photoGalleryPage } from './pages'
import { type PhotoInfo, photoInHand, tellUnreadable } from './photoInfo'

interface Source {
  label: string
  /**
   * Gives each photo as soon as it is in hand, and says before when some have been chosen. A chooser of the system's
   * may give more than asked.
   */
  choose: (most: number, chosen: () => void) => AsyncIterable<PhotoInfo>
}

async function* inHand(choosing: File[] | Promise<File[]>) {
  const unreadable: string[] = []
  for (const file of await choosing) {
    const photo = await photoInHand(file).catch(() => undefined)
    if (photo) yield photo
    else unreadable.push(file.name)
  }
  if (unreadable.length > 0) tellUnreadable(unreadable)
}

async function pick(choice: Parameters<typeof pickImages>[0], chosen: () => void) {
  const files = await pickImages(choice)
  if (files.length > 0) chosen()
  return files
}

const systemCamera: Source['choose'] = (_, chosen) => inHand(pick({ source: 'camera' }, chosen))
const systemAlbum: Source['choose'] = (most, chosen) =>
  inHand(pick({ source: 'library', several: most > 1 }, chosen))

async function* appCamera(_: number, chosen: () => void) {
  const photo = await push(photoCameraPage)
  if (!photo) return
  chosen()
  yield* inHand([photo])
}

async function* gallery(most: number) {
  yield* (await push(photoGalleryPage, { most })) ?? []
}

/** How many photos each form takes, what it says when there are so many, and where they come from. */
export const photoForms = {
  marker: {
    limit: 3,
    full: '最多可添加3张图片',
    sources: [{ label: '从相册选择', choose: systemAlbum }],
  },
  correction: {
    limit: 6,
    full: '最多上传6张图片',
    sources: [
      { label: '拍摄', choose: appCamera },
      { label: '从相册中选择', choose: systemAlbum },
    ],
  },
  review: {
    limit: 3,
    full: '最多上传3张图片',
    sources: [
      { label: '拍照', choose: systemCamera },
      { label: '从相册选择', choose: systemAlbum },
    ],
  },
  catch: {
    limit: 5,
    full: '最多上传5张图片',
    sources: [
      { label: '拍照', choose: appCamera },
      { label: '从手机相册选择', choose: gallery },
    ],
  },
  ticket: {
    limit: 9,
    full: '最多上传9张图片',
    sources: [{ label: '从相册选择', choose: systemAlbum }],
  },
  quickCatch: {
    limit: 9,
    full: '最多上传9张图片',
    sources: [
      { label: '拍照', choose: appCamera },
      { label: '从手机相册选择', choose: gallery },
    ],
  },
} satisfies Record<string, { limit: number; full: string; sources: Source[] }>

export type PhotoForm = keyof typeof photoForms

/** Lets the user say where photos come from, if there is a choice. */
export async function* choosePhotos(form: PhotoForm, most: number, chosen = () => {}) {
  const source = await chooseSource(photoForms[form].sources)
  if (source) yield* source.choose(most, chosen)
}

const chooseSource = async (sources: Source[]) =>
  sources.length === 1
    ? sources[0]
    : askChoice(sources.map(source => ({ label: source.label, value: source })))
