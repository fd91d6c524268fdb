import type { ReactNode } from 'react'
import { PictureTile } from './PictureTile'
import { openImageViewer } from './pages'
import styles from './Thumbnails.module.css'

interface Props {
  photos: readonly string[]
  /** What stands for them here, if not all of them as they are: the first few, or smaller pictures. */
  shown?: readonly string[]
  className?: string
  label?: string
  /** As for a `PhotoTile`. */
  missing?: string
  /** Lies over each of them. */
  children?: ReactNode
}

/** Small photos; a tapped one opens in the viewer, among all of them. */
export const Thumbnails = ({ photos, shown = photos, className = '', ...look }: Props) =>
  shown.length > 0 && (
    <div className={`${styles.thumbnails} ${className}`}>
      {shown.map((photo, index) => (
        <PictureTile key={photo} picture={photo} onClick={() => openImageViewer(photos, index)} {...look} />
      ))}
    </div>
  )
