import { observer } from 'mobx-react-lite'
import { type ReactNode, useCallback, useState } from 'react'
import styles from './LongList.module.css'

/** Entries that are drawn or left out together: some screens full, and whole rows in grids of three or four columns. */
const portion = 36

/**
 * Tells whether the element is near to what is seen; pages scroll within themselves. A busy phone hands over several
 * changes at once, of which the last one counts.
 */
function watchSight(element: HTMLElement, changed: (near: boolean) => void) {
  const sight = new IntersectionObserver(changes => changed(changes.at(-1)?.isIntersecting ?? false), {
    rootMargin: '800px',
    scrollMargin: '800px',
  })
  sight.observe(element)
  return () => sight.disconnect()
}

/** Calls once the line has come near to the screen. */
export function whenInSight(reached: () => void) {
  return (line: HTMLElement | null) => (line ? watchSight(line, near => near && reached()) : undefined)
}

interface LongListProps<T> {
  items: readonly T[]
  /** It lies in a grid, whose columns it goes on with. */
  inGrid?: boolean
  children: (item: T) => ReactNode
}

/** Holds only the rows near to what the user sees, so that thousands of entries open and move as fast as ten. */
export const LongList = observer(<T,>({ items, inGrid = false, children }: LongListProps<T>) => {
  const [reached, setReached] = useState(1)
  const drawn = Math.min(reached * portion, items.length)
  const starts = Array.from({ length: Math.ceil(drawn / portion) }, (_, index) => index * portion)
  return (
    <>
      {starts.map(start => (
        <Portion key={start} inGrid={inGrid}>
          {() => items.slice(start, start + portion).map(children)}
        </Portion>
      ))}
      {drawn < items.length && <i key={`end ${drawn}`} ref={whenInSight(() => setReached(reached + 1))} />}
    </>
  )
}) as <T>(props: LongListProps<T>) => ReactNode

/** Far from sight, an empty space of the same height. */
const Portion = observer(({ inGrid, children: draw }: { inGrid: boolean; children: () => ReactNode }) => {
  const [height, setHeight] = useState<number>()
  const watch = useCallback((space: HTMLElement | null) => {
    if (!space) return
    return watchSight(space, near => {
      // A page that is hidden altogether keeps what it shows.
      if (near) setHeight(undefined)
      else if (space.offsetHeight > 0) setHeight(space.offsetHeight)
    })
  }, [])
  return (
    <div ref={watch} className={inGrid ? styles.gridPortion : styles.portion} style={{ height }}>
      {height === undefined && draw()}
    </div>
  )
})
