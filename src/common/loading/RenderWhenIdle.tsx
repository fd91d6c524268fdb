import { Children, type ReactNode, useEffect, useState } from 'react'
import { whenIdle } from '../whenIdle'

/** Draws one after the other in idle moments: for what lies below the first screen, which must not wait for it. */
export function RenderWhenIdle({ children }: { children: ReactNode }) {
  const [drawn, setDrawn] = useState(0)
  // Those that are missing count, too: one that comes later puts out none of the others.
  const isDone = drawn >= Children.count(children)
  useEffect(() => {
    if (!isDone) whenIdle(() => setDrawn(drawn + 1))
  }, [isDone, drawn])
  return Children.map(children, (child, index) => (index < drawn ? child : null))
}
