import { isRough } from '../../location/locationFix'
import { getCurrentLocation } from '../../location/locationService'
import { appCamera, appGallery } from '../../media/choosePhotos'

/** What the app's own camera takes was caught where the phone is. */
async function* photographHere(...choice: Parameters<typeof appCamera>) {
  const locating = getCurrentLocation({ allowIpFallback: false })
  for await (const photo of appCamera(...choice)) {
    const fix = await locating
    yield { ...photo, position: fix && !isRough(fix) ? fix.gcj02 : undefined }
  }
}

/** From where the photos of a catch come. */
export const photoSources = { 拍照: photographHere, 从手机相册选择: appGallery }
