import { useEffect, useState } from 'react'
import { absoluteImageUrl } from '../common/imageUrl'
import { fileOfPhoto, waitingPhotos } from './uploads/waitingPhotos'

/** A web address, a reference to a photo that waits on this phone, or the photo itself. */
export type Picture = string | Blob

const local = 'local://'

export const referenceTo = (photoId: string) => local + photoId

/** Which waiting photo a reference means; nothing for a web address. */
export const waitingPhotoOf = (reference: string) =>
  reference.startsWith(local) ? reference.slice(local.length) : undefined

/** Where a photo lies on the web, as soon as it does. */
export function webAddressOf(reference: string): string | undefined {
  const id = waitingPhotoOf(reference)
  return id === undefined ? reference : waitingPhotos.get(id)?.address
}

export const isOnPhone = (picture: Picture) =>
  typeof picture !== 'string' || waitingPhotoOf(picture) !== undefined

/** Where an `img` finds a picture: nothing until its file has been read, and an empty text when it has gone. */
export function usePictureAddress(picture: Picture): string | undefined {
  const [address, setAddress] = useState<string>()
  useEffect(() => {
    if (!isOnPhone(picture)) return
    let current = true
    let made = ''
    void addressOnPhone(picture).then(found => {
      if (!current) return URL.revokeObjectURL(found)
      made = found
      setAddress(found)
    })
    return () => {
      current = false
      URL.revokeObjectURL(made)
    }
  }, [picture])
  return isOnPhone(picture) ? address : absoluteImageUrl(picture)
}

async function addressOnPhone(picture: Picture): Promise<string> {
  const file =
    typeof picture === 'string'
      ? await fileOfPhoto(waitingPhotoOf(picture) ?? '').catch(() => undefined)
      : picture
  return file ? URL.createObjectURL(file) : ''
}
