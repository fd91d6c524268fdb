import { Swiper } from 'antd-mobile'
import type { ReactNode } from 'react'
import { Photo } from '../common/controls/PhotoTile'
import { imageUrl500 } from '../common/imageUrl'
import styles from './PhotoCarousel.module.css'
import { openImageViewer } from './pages'

interface Props {
  photos: readonly string[]
  /** Says which photo of how many is shown, in place of the dots. */
  counter?: (count: number, index: number) => ReactNode
  className?: string
  /** Asks for the photos as they are, not for smaller ones. */
  whole?: boolean
  /** Turns to the next by itself. */
  autoplay?: boolean
}

/** Photos to page through, with dots below from the second on. */
export function PhotoCarousel({ photos, counter, className = '', whole, autoplay }: Props) {
  return (
    <Swiper
      className={`${styles.carousel} ${className}`}
      {...(autoplay && photos.length > 1 && { autoplay, loop: true, autoplayInterval: 3000 })}
      indicator={photos.length > 1 ? counter : () => null}
      indicatorProps={{ className: styles.dots }}
      // Else a swipe beyond the last picture springs back to the one before it.
      rubberband={false}
    >
      {(photos.length > 0 ? photos : ['']).map((photo, index) => (
        <Swiper.Item key={photo || index}>
          <button
            type="button"
            className={styles.photo}
            aria-label="查看图片"
            disabled={!photo}
            onClick={() => openImageViewer(photos, index)}
          >
            <Photo address={whole ? photo : imageUrl500(photo)} />
          </button>
        </Swiper.Item>
      ))}
    </Swiper>
  )
}
