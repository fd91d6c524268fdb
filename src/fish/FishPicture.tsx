import { Fish } from 'lucide-react'
import { useState } from 'react'
import { absoluteImageUrl, thumbnailUrl200 } from '../common/imageUrl'
import styles from './FishPicture.module.css'

/** A species' round picture; a fish sign when there is none or it cannot be loaded. */
export function FishPicture({ image, className = '' }: { image: string; className?: string }) {
  const address = thumbnailUrl200(absoluteImageUrl(image))
  const [failed, setFailed] = useState('')
  return (
    <span className={`${styles.picture} ${className}`}>
      {address === failed ? (
        <Fish />
      ) : (
        <img src={address} alt="" loading="lazy" onError={() => setFailed(address)} />
      )}
    </span>
  )
}
