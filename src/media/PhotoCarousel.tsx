import { PageIndicator } from 'antd-mobile'
import { type ReactNode, useState } from 'react'
import 'swiper/css'
import { Autoplay } from 'swiper/modules'
import { Swiper, SwiperSlide } from 'swiper/react'
import { Photo } from '../common/controls/PhotoTile'
import { imageUrl500 } from '../common/imageUrl'
import styles from './PhotoCarousel.module.css'
import { nothingYet } from './PictureTile'
import { openImageViewer } from './pages'
import { usePictureAddress } from './picture'

interface Props {
  photos: readonly string[]
  /** Says which photo of how many is shown, in place of the dots. */
  counter?: (count: number, index: number) => ReactNode
  className?: string
  /** In the size that is asked for; small squares unless it says otherwise. */
  addressOf?: (photo: string) => string
  /** Turns to the next by itself. */
  autoplay?: boolean
}

/** Photos to page through, with dots below from the second on. */
export function PhotoCarousel({ photos, counter = dots, className = '', ...how }: Props) {
  const { addressOf = imageUrl500, autoplay } = how
  const [shown, setShown] = useState(0)
  const turning = autoplay && photos.length > 1
  return (
    <Swiper
      className={`${styles.carousel} ${className}`}
      modules={[Autoplay]}
      // Turning takes 300 ms, so each photo comes after three seconds.
      autoplay={turning && { delay: 2700 }}
      loop={turning}
      resistanceRatio={0}
      onSlideChange={({ realIndex }) => setShown(realIndex)}
    >
      {(photos.length > 0 ? photos : ['']).map((photo, index) => (
        <SwiperSlide key={photo || index}>
          <button
            type="button"
            className={styles.photo}
            aria-label="查看图片"
            disabled={!photo}
            onClick={() => openImageViewer(photos, index)}
          >
            <OwnPhoto photo={photo} addressOf={addressOf} />
          </button>
        </SwiperSlide>
      ))}
      {photos.length > 1 && counter(photos.length, shown)}
    </Swiper>
  )
}

/** It may be on this phone only. */
function OwnPhoto({ photo, addressOf }: { photo: string; addressOf: (photo: string) => string }) {
  const address = usePictureAddress(photo)
  return <Photo address={addressOf(address ?? nothingYet)} />
}

const dots = (count: number, index: number) => (
  <PageIndicator className={styles.dots} total={count} current={index} />
)
