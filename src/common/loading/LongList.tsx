import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'

/** Some screens full. */
const step = 40

/** Calls once the line has come near to the screen. */
export function whenInSight(reached: () => void) {
  return (line: HTMLElement | null) => {
    if (!line) return
    const sight = new IntersectionObserver(
      ([entry]) => {
        if (entry?.isIntersecting) reached()
      },
      { rootMargin: '400px' },
    )
    sight.observe(line)
    return () => sight.disconnect()
  }
}

interface LongListProps<T> {
  items: readonly T[]
  children: (item: T) => ReactNode
}

/** Draws a list as far as the user has scrolled, so that thousands of entries open as fast as ten. */
export const LongList = observer(<T,>({ items, children }: LongListProps<T>) => {
  const [drawn, setDrawn] = useState(step)
  return (
    <>
      {items.slice(0, drawn).map(children)}
      {drawn < items.length && <i key={`end ${drawn}`} ref={whenInSight(() => setDrawn(drawn + step))} />}
    </>
  )
}) as <T>(props: LongListProps<T>) => ReactNode
