import { Children, type ReactNode, useEffect, useState } from 'react'
import { whenIdle } from '../whenIdle'

/** Draws one after the other in idle moments: for what lies below the first screen, which must not wait for it. */
export function RenderWhenIdle({ children }: { children: ReactNode }) {
  const [drawn, setDrawn] = useState(0)
  // Empty children count, too: when one of them appears later, the others stay as they are.
  const isDone = drawn >= Children.count(children)
  useEffect(() => {
    if (!isDone) whenIdle(() => setDrawn(drawn + 1))
  }, [isDone, drawn])
  return Children.map(children, (child, index) => (index < drawn ? child : null))
}
