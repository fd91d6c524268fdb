import { showActionSheet } from '../common/overlays/dialogs'
import { showToast } from '../common/overlays/toast'
import { pickImages } from '../platform/imagePicker'
import { type PhotoInfo, takePhoto } from './photoInfo'

interface Source {
  label: string
  /** At most so many are taken; a chooser of the system's may give more. */
  choose: (most: number) => Promise<File[]>
}

const systemCamera = () => pickImages({ source: 'camera' })
const systemAlbum = (most: number) => pickImages({ source: 'library', several: most > 1 })

/** How many photos each form takes, what it says when there are so many, and where they come from. */
export const photoForms = {
  marker: {
    limit: 3,
    full: '最多可添加3张图片',
    sources: [{ label: '从相册选择', choose: systemAlbum }],
  },
  review: {
    limit: 3,
    full: '最多上传3张图片',
    sources: [
      { label: '拍照', choose: systemCamera },
      { label: '从相册选择', choose: systemAlbum },
    ],
  },
} satisfies Record<string, { limit: number; full: string; sources: Source[] }>

export type PhotoForm = keyof typeof photoForms

/** Lets the user say where photos come from, if there is a choice, and gives each as soon as it is in hand. */
export async function* choosePhotos(form: PhotoForm, most: number): AsyncGenerator<PhotoInfo> {
  const source = await chooseSource(photoForms[form].sources)
  const refused: string[] = []
  for (const file of source ? await source.choose(most) : []) {
    const photo = await takePhoto(file).catch(() => undefined)
    if (photo) yield photo
    else refused.push(file.name)
  }
  if (refused.length > 0) showToast(`图片已损坏或格式不支持：${refused.join('、')}`)
}

async function chooseSource(sources: Source[]): Promise<Source | undefined> {
  if (sources.length === 1) return sources[0]
  let chosen: Source | undefined
  const choose = (source: Source) => () => {
    chosen = source
  }
  await showActionSheet(sources.map(source => ({ label: source.label, onPressed: choose(source) })))
  return chosen
}
