import { Capacitor } from '@capacitor/core'
import { browserLibrary } from './photos/browserLibrary'
import { phoneLibrary } from './photos/phoneLibrary'

export const photoLibrary = Capacitor.isNativePlatform() ? phoneLibrary : browserLibrary

/** Keeps a picture among the phone's photos. Fails when it was not kept. */
export const savePicture = (picture: File) => photoLibrary.save(picture)
