import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import 'swiper/css'
import { Swiper, type SwiperClass, SwiperSlide } from 'swiper/react'
import { dayOf } from '../../base/chinaTime'
import type { Position } from '../../base/coordinates'
import { Page } from '../../common/controls/Page'
import { usePageModel } from '../../common/PageLife'
import { DayStrip } from '../DayStrip'
import { MoonDetail } from './MoonDetail'
import { MoonModel } from './MoonModel'

interface Props {
  /** Without it the page shows "--" for what depends on the place. */
  position?: Position
}

export const MoonPage = observer(({ position }: Props) => {
  const model = usePageModel(life => new MoonModel(life))
  const swiper = useRef<SwiperClass>(null)
  const choose = (day: Date) => {
    model.selectDay(day)
    swiper.current?.slideTo(model.selectedIndex)
  }
  const strip = <DayStrip days={model.days} selectedDay={model.selectedDay} onSelectDay={choose} soft />
  return (
    <Page title="月相" pinned={strip} tellsHours bare>
      <Swiper
        // After midnight it has other days, and begins anew at the chosen one.
        key={dayOf(model.days[0]!)}
        initialSlide={model.selectedIndex}
        resistanceRatio={0}
        onSwiper={made => {
          swiper.current = made
        }}
        onSlideChange={({ activeIndex }) => model.selectDay(model.days[activeIndex]!)}
      >
        {model.days.map((day, i) => (
          <SwiperSlide key={dayOf(day)}>
            {Math.abs(i - model.selectedIndex) <= 1 && (
              // The days beside it are out of sight, so the keyboard must not reach them.
              <div inert={i !== model.selectedIndex}>
                <MoonDetail date={day} moment={model.momentOf(day)} position={position} />
              </div>
            )}
          </SwiperSlide>
        ))}
      </Swiper>
    </Page>
  )
})
