import { page } from '../navigation/page'
import { push } from '../navigation/stack'
import type { PhotoInfo } from './photoInfo'
import type { Picture } from './picture'
import type { WatermarkSettings } from './watermark/watermarkSettings'

const imagePreviewPage = page(() => import('./viewer/ImagePreviewPage').then(m => m.ImagePreviewPage))

/** Shows pictures full screen, beginning with the tapped one. */
export async function openImageViewer(pictures: readonly Picture[], initialIndex = 0) {
  if (pictures.length > 0) await push(imagePreviewPage, { pictures, initialIndex })
}

/** Gives the photo that was taken. */
export const photoCameraPage = page(() =>
  import('./camera/PhotoCameraPage').then(m => m.PhotoCameraPage),
).returns<File>()

/** Saves photos that say when and where they were taken. */
export const watermarkCameraPage = page(() =>
  import('./watermark/WatermarkCameraPage').then(m => m.WatermarkCameraPage),
)

/** Gives whether the photo was saved. */
export const watermarkPreviewPage = page(() =>
  import('./watermark/WatermarkPreviewPage').then(m => m.WatermarkPreviewPage),
).returns<boolean>()

/** Gives the changed settings when the user is done. */
export const watermarkEditorPage = page(() =>
  import('./watermark/WatermarkEditorPage').then(m => m.WatermarkEditorPage),
).returns<WatermarkSettings>()

/** The phone's albums. Gives the chosen photos, with place and time, in the order in which they were chosen. */
export const photoGalleryPage = page(() =>
  import('./gallery/PhotoGalleryPage').then(m => m.PhotoGalleryPage),
).returns<PhotoInfo[]>()

/** Pages through what the gallery shows. */
export const galleryPreviewPage = page(() =>
  import('./gallery/GalleryPreviewPage').then(m => m.GalleryPreviewPage),
)

/** Gives the text of the code that was scanned. */
export const codeScanPage = page(() =>
  import('./scan/CodeScanPage').then(m => m.CodeScanPage),
).returns<string>()
