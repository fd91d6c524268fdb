import { Children, type ReactNode, useEffect, useState } from 'react'
import { whenIdle } from '../whenIdle'

/** Draws one after the other in idle moments: for what lies below the first screen, which must not wait for it. */
export function InTurn({ children }: { children: ReactNode }) {
  const all = Children.toArray(children)
  const [drawn, setDrawn] = useState(0)
  const isDone = drawn >= all.length
  useEffect(() => {
    if (!isDone) whenIdle(() => setDrawn(drawn + 1))
  }, [isDone, drawn])
  return all.slice(0, drawn)
}
