import { type ReactNode, useState } from 'react'
import { thumbnailUrl200 } from '../common/imageUrl'
import styles from './Avatar.module.css'

interface AvatarProps {
  /** As the server gives it; may be empty. */
  url?: string
  /** Stands in for a picture that is missing or broken. */
  fallback?: ReactNode
  className?: string
}

export function Avatar({ url, fallback = '钓', className = '' }: AvatarProps) {
  const [broken, setBroken] = useState<string>()
  return (
    <span className={`${styles.avatar} ${className}`}>
      {url && broken !== url ? (
        <img src={thumbnailUrl200(url)} alt="" draggable={false} onError={() => setBroken(url)} />
      ) : (
        fallback
      )}
    </span>
  )
}
