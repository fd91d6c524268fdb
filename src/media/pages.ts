import { page } from '../navigation/page'
import { push } from '../navigation/stack'
import type { Picture } from './picture'

const imagePreviewPage = page(() => import('./viewer/ImagePreviewPage').then(m => m.ImagePreviewPage))

/** Shows pictures full screen, beginning with the tapped one. */
export async function openImageViewer(pictures: readonly Picture[], initialIndex = 0) {
  if (pictures.length > 0) await push(imagePreviewPage, { pictures, initialIndex })
}

/** Gives the photo that was taken. */
export const photoCameraPage = page(() =>
  import('./camera/PhotoCameraPage').then(m => m.PhotoCameraPage),
).returns<File>()
