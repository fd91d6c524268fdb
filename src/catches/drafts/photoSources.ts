import { isRough } from '../../location/locationFix'
import { isLocationPermissionGranted } from '../../location/locationPermission'
import { getCurrentLocation } from '../../location/locationService'
import { appCamera, appGallery } from '../../media/choosePhotos'

/** Of a photo that was just taken. Beside the camera's question whether it may be used there is no room for another one. */
export async function positionNow() {
  const mayLocate = await isLocationPermissionGranted()
  const fix = mayLocate ? await getCurrentLocation({ allowIpFallback: false }) : undefined
  return fix && !isRough(fix) ? fix.gcj02 : undefined
}

/** What the app's own camera takes was caught where the phone is. */
async function* photographHere(...choice: Parameters<typeof appCamera>) {
  for await (const photo of appCamera(...choice)) yield { ...photo, position: await positionNow() }
}

/** From where the photos of a catch come. */
export const photoSources = { 拍照: photographHere, 从手机相册选择: appGallery }
