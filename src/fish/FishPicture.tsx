import { Fish } from 'lucide-react'
import { PictureOr } from '../common/controls/PictureOr'
import { absoluteImageUrl, thumbnailUrl200 } from '../common/imageUrl'
import styles from './FishPicture.module.css'

/** A species' round picture; a fish sign when there is none or it cannot be loaded. */
export const FishPicture = ({ image, className = '' }: { image: string; className?: string }) => (
  <span className={`${styles.picture} ${className}`}>
    <PictureOr address={thumbnailUrl200(absoluteImageUrl(image))} loading="lazy" fallback={<Fish />} />
  </span>
)
