/*
 * Lets a number run to its value in animation frames, and shows a dash while there is no value.
 */
import { useEffect, useRef, useState } from 'react'
import { dash } from '../../common/format'

const duration = 650
/**
 * Quick at first, slow at the end: after half of the time 1 - 0.5 ** 3 = 0.875 of the way is done.
 */
const easeOut = (part: number) => 1 - (1 - part) ** 3

/** Runs up to its value when it is first shown, and on to each new one. */
export function CountUpNumber({ value, decimals }: { value?: number; decimals: number }) {
  const [shown, setShown] = useState(0)
  // How far the number has run. A new value that comes in the middle of a run goes on from here,
  // not from 0.
  const from = useRef(0)
  useEffect(() => {
    if (value === undefined) return
    const start = performance.now()
    const first = from.current
    const step = (now: number) => {
      // The time of a frame can lie before start, so the part never falls below 0. At 1 the value
      // is reached and no further frame is asked for.
      const part = Math.min(1, Math.max(0, now - start) / duration)
      from.current = first + (value - first) * easeOut(part)
      setShown(from.current)
      if (part < 1) frame = requestAnimationFrame(step)
    }
    let frame = requestAnimationFrame(step)
    return () => cancelAnimationFrame(frame)
  }, [value])
  return value === undefined ? dash : shown.toFixed(decimals)
}
