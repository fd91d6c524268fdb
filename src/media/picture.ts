import { useEffect, useState } from 'react'
import { uploadProgress } from './uploads/uploadProgress'
import { fileOfPhoto } from './uploads/waitingPhotos'

/** By its web address, by the reference of a photo that waits here for its upload, or in hand. */
export type Picture = string | Blob

const local = 'local://'

export const referenceTo = (photoId: string) => local + photoId

/** Which waiting photo a reference means; nothing for a web address. */
export const waitingPhotoOf = (reference: string) =>
  reference.startsWith(local) ? reference.slice(local.length) : undefined

/** The photo's address when it has gone up meanwhile. */
export function presentReference(reference: string): string {
  const id = waitingPhotoOf(reference)
  return (id && uploadProgress.addressOf(id)) || reference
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
  return isOnPhone(picture) ? address : (picture as string)
}

async function addressOnPhone(picture: Picture): Promise<string> {
  if (typeof picture !== 'string') return URL.createObjectURL(picture)
  const file = await fileOfPhoto(waitingPhotoOf(picture) ?? '').catch(() => undefined)
  if (file) return URL.createObjectURL(file)
  const present = presentReference(picture)
  return present === picture ? '' : present
}
