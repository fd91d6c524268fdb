import { useLayoutEffect, useRef } from 'react'
import { CardHeading, CardRow, SoftCard } from '../../common/controls/cards'
import { EmptyView } from '../../common/loading/loadStateViews'
import type { GoldenWindow, HourlyIndex } from './fishIndexData'
import { HourlyIndexCard } from './HourlyIndexCard'
import { currentHourIndex, isGoldenHour } from './indexHours'

interface Props {
  hourly: HourlyIndex[]
  windows: GoldenWindow[]
  now: Date
}

/** A card for each hour of the day. Stands at the present one, until the user scrolls to another. */
export function HourlyStrip({ hourly, windows, now }: Props) {
  const row = useRef<HTMLDivElement>(null)
  const placed = useRef<{ day: string; left: number }>(undefined)
  const present = currentHourIndex(hourly, now)
  const [first, last] = [hourly[0], hourly.at(-1)]
  const day = [hourly.length, first?.hour, first?.score, last?.hour, last?.score].join()
  useLayoutEffect(() => {
    // Runs right after the browser's own layout: measuring earlier would make it lay out the page twice.
    const laidOut = new ResizeObserver(() => {
      laidOut.disconnect()
      const card = row.current?.children[present]
      if (!(card instanceof HTMLElement) || !row.current) return
      const { current: before } = placed
      // The passing hours don't move what the user has scrolled; other data do.
      if (before?.day === day && before.left !== row.current.scrollLeft) return
      row.current.scrollLeft = card.offsetLeft - (row.current.clientWidth - card.offsetWidth) / 2
      placed.current = { day, left: row.current.scrollLeft }
    })
    if (row.current) laidOut.observe(row.current)
    return () => laidOut.disconnect()
  }, [day, present])

  if (hourly.length === 0) {
    return (
      <SoftCard>
        <EmptyView text="暂无逐小时数据" />
      </SoftCard>
    )
  }
  return (
    <section>
      <CardHeading title="逐小时开口指数" trailing="左右滑动查看详情" />
      <CardRow ref={row}>
        {hourly.map(item => (
          <HourlyIndexCard key={item.hour} item={item} golden={isGoldenHour(windows, item.hour)} />
        ))}
      </CardRow>
    </section>
  )
}
