import type { ReactNode } from 'react'
import 'swiper/css'
import 'swiper/css/virtual'
import 'swiper/css/zoom'
import { Virtual, Zoom } from 'swiper/modules'
import { Swiper, SwiperSlide } from 'swiper/react'
import styles from './PicturePager.module.css'

/** So many pages on each side of the present one are there before the user turns to them. */
const ahead = 3

interface Props {
  count: number
  index: number
  onTurned: (index: number) => void
  /** On the picture, not on a control that lies over it. */
  onTap?: () => void
  children: (index: number) => ReactNode
}

/**
 * Pages through pictures by swipes, and zooms by two fingers or a double tap what stands in a `Zoomable`. Only
 * the pages around the present one exist, however many there are.
 */
export const PicturePager = ({ count, index, onTurned, onTap, children }: Props) => (
  <Swiper
    className={styles.pager}
    modules={[Virtual, Zoom]}
    virtual={{ addSlidesBefore: ahead, addSlidesAfter: ahead }}
    zoom={{ maxRatio: 4 }}
    initialSlide={index}
    spaceBetween={16}
    onSlideChange={({ activeIndex }) => onTurned(activeIndex)}
    onClick={(_, { target }) => (target as Element).closest('button, label') || onTap?.()}
  >
    {[...Array(count).keys()].map(page => (
      <SwiperSlide key={page} virtualIndex={page}>
        {children(page)}
      </SwiperSlide>
    ))}
  </Swiper>
)

export const Zoomable = ({ children }: { children: ReactNode }) => (
  <div className="swiper-zoom-container">{children}</div>
)
