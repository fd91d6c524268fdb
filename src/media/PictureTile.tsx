import type { ReactNode } from 'react'
import { PhotoTile } from '../common/controls/PhotoTile'
import { type Picture, usePictureAddress } from './picture'

interface Props {
  picture: Picture
  onClick: () => void
  label?: string
  children?: ReactNode
}

/** A photo of a grid, also one that lies on this phone only. */
export function PictureTile({ picture, ...rest }: Props) {
  const address = usePictureAddress(picture)
  // Without an address yet there is no picture, but no missing one either.
  return <PhotoTile key={address} address={address ?? nothingYet} {...rest} />
}

const nothingYet = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw=='
