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

/** A card for each hour of the day, opened at the present one. */
export function HourlyStrip({ hourly, windows, now }: Props) {
  const row = useRef<HTMLDivElement>(null)
  const present = currentHourIndex(hourly, now)
  const [first, last] = [hourly[0], hourly.at(-1)]
  // The same data after a refresh must not move the row, which the user may have scrolled.
  const day = [hourly.length, first?.hour, first?.score, last?.hour, last?.score].join()
  // biome-ignore lint/correctness/useExhaustiveDependencies: only new data move the row, not the passing hours
  useLayoutEffect(() => {
    // Runs right after the browser's own layout: measuring earlier would make it lay out the page twice.
    const laidOut = new ResizeObserver(() => {
      laidOut.disconnect()
      const card = row.current?.children[present]
      if (!(card instanceof HTMLElement) || !row.current) return
      row.current.scrollLeft = card.offsetLeft - (row.current.clientWidth - card.offsetWidth) / 2
    })
    if (row.current) laidOut.observe(row.current)
    return () => laidOut.disconnect()
  }, [day])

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
