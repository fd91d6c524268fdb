import type { ReactNode } from 'react'
import { thumbnailUrl200 } from '../imageUrl'
import styles from './Avatar.module.css'
import { PictureOr } from './PictureOr'

interface AvatarProps {
  /** As the server gives it; may be empty. */
  url?: string
  /** Asks for the picture as it is, not for a smaller one. */
  whole?: boolean
  /** Stands in for a picture that is missing or broken. */
  fallback?: ReactNode
  className?: string
}

export const Avatar = ({ url = '', whole = false, fallback = '钓', className = '' }: AvatarProps) => (
  <span className={`${styles.avatar} ${className}`}>
    <PictureOr address={whole ? url : thumbnailUrl200(url)} fallback={fallback} />
  </span>
)
