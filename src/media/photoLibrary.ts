import { Capacitor } from '@capacitor/core'
import { minuteMs } from '../base/chinaTime'
import { showLoadingOverlay } from '../common/popups/toast'
import { isInOtherApp, isIPhone } from '../platform/browserKind'
import { shareFile } from '../platform/shareFile'
import { isPhonePlayed } from '../sdks/standIn'
import { browserLibrary } from './photos/browserLibrary'
import { phoneLibrary } from './photos/phoneLibrary'

const onPhone = Capacitor.isNativePlatform()

export const photoLibrary = onPhone ? phoneLibrary : browserLibrary

/** Whether the app can list the phone's photos. */
export const hasAlbums = () => onPhone || isPhonePlayed()

/**
 * Keeps a picture among the phone's photos. Gives `unknown` where only the user knows whether he has kept it, and fails
 * when it was not kept.
 */
export async function savePicture(picture: File): Promise<'kept' | 'shared' | 'unknown'> {
  if (onPhone) {
    const isSaved = showLoadingOverlay()
    await phoneLibrary.save(picture).finally(isSaved)
    return 'kept'
  }
  if (isPhonePlayed()) await browserLibrary.save(picture)
  if (isIPhone || isInOtherApp) return leaveToUser(picture)
  download(picture)
  return 'kept'
}

/** An iPhone puts downloads among its files, but its sheet can keep a picture. */
async function leaveToUser(picture: File): Promise<'shared' | 'unknown'> {
  const answer = await shareFile(picture)
  if (answer === 'shared') return 'shared'
  if (answer === 'impossible') await (await import('./sharing/showToKeep')).showToKeep(picture)
  return 'unknown'
}

function download(picture: File) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(picture)
  link.download = picture.name
  link.click()
  // Not before the browser has begun with the download.
  setTimeout(() => URL.revokeObjectURL(link.href), minuteMs)
}
