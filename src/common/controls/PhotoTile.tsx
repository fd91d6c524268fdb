import { ImageIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { trueNow } from '../../net/serverClock'
import { imageUrl500 } from '../imageUrl'
import { onHold } from './onHold'
import styles from './PhotoTile.module.css'
import { PictureOr } from './PictureOr'

interface Props {
  address: string
  onClick: () => void
  /** When the photo was taken, in seconds since 1970; one of the last days bears a badge. */
  takenAt?: number
  label?: string
  /** Stands along the lower edge. */
  caption?: ReactNode
  /** Says why a photo that doesn't come may be missing. */
  missing?: string
  /** What a held finger does. */
  onHeld?: () => void
  /** Lies over the photo. */
  children?: ReactNode
}

const recently = 3 * 24 * 3600

/** A square photo of a grid. */
export function PhotoTile(props: Props) {
  const { address, onClick, takenAt, label = '查看图片', caption, missing, onHeld, children } = props
  const recent = takenAt !== undefined && trueNow() / 1000 - takenAt <= recently
  return (
    <button
      type="button"
      className={styles.tile}
      aria-label={label}
      onClick={onClick}
      {...(onHeld && onHold(onHeld))}
    >
      <Photo address={imageUrl500(address)} missing={missing} />
      {recent && <span className={styles.recent}>近3天内</span>}
      {caption && <span className={styles.caption}>{caption}</span>}
      {children}
    </button>
  )
}

/** Fills its box with a picture, or with a sign that there is none to see. */
export const Photo = ({ address, alt, missing }: { address: string; alt?: string; missing?: string }) => (
  <PictureOr
    className={styles.photo}
    address={address}
    alt={alt}
    loading="lazy"
    fallback={
      <span className={styles.failed}>
        <ImageIcon strokeWidth={1.4} />
        {missing}
      </span>
    }
  />
)
