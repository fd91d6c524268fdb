import { Swiper, type SwiperRef } from 'antd-mobile'
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import { dayOf } from '../../base/chinaTime'
import { Page } from '../../common/controls/Page'
import { usePageModel } from '../../common/PageLife'
import { DayStrip } from '../DayStrip'
import { MoonDetail } from './MoonDetail'
import { MoonModel } from './MoonModel'

/** Degrees; without them the page leaves open what depends on the place. */
interface Props {
  latitude?: number
  longitude?: number
}

export const MoonPage = observer(({ latitude, longitude }: Props) => {
  const model = usePageModel(life => new MoonModel(life))
  const swiper = useRef<SwiperRef>(null)
  const choose = (day: Date) => {
    model.selectDay(day)
    swiper.current?.swipeTo(model.selectedIndex)
  }
  const strip = <DayStrip days={model.days} selectedDay={model.selectedDay} onSelectDay={choose} soft />
  return (
    <Page title="月相" pinned={strip} bare>
      <Swiper
        // Other days begin anew with the one that is chosen.
        key={dayOf(model.days[0]!)}
        ref={swiper}
        defaultIndex={model.selectedIndex}
        indicator={() => null}
        // With it, a swipe beyond the first or the last day springs back, and one too far.
        rubberband={false}
        onIndexChange={index => model.selectDay(model.days[index]!)}
      >
        {model.days.map((day, i) => (
          <Swiper.Item key={dayOf(day)}>
            {Math.abs(i - model.selectedIndex) <= 1 && (
              // Its neighbours wait out of sight, where no key shall reach them.
              <div inert={i !== model.selectedIndex}>
                <MoonDetail
                  date={day}
                  moment={model.momentOf(day)}
                  latitude={latitude}
                  longitude={longitude}
                />
              </div>
            )}
          </Swiper.Item>
        ))}
      </Swiper>
    </Page>
  )
})
