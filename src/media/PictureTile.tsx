import type { ReactNode } from 'react'
import { PhotoTile } from '../common/controls/PhotoTile'
import { type Picture, usePictureAddress } from './picture'

interface Props {
  picture: Picture
  onClick: () => void
  label?: string
  missing?: string
  children?: ReactNode
}

/** A `PhotoTile` that also shows photos that are on this phone only. */
export function PictureTile({ picture, ...rest }: Props) {
  const address = usePictureAddress(picture)
  // An empty picture stands there until the file has been read: without any, the tile would say that it is missing.
  return <PhotoTile key={address} address={address ?? nothingYet} {...rest} />
}

/** An empty picture. */
export const nothingYet = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='
