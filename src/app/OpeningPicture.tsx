import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useState } from 'react'
import { pageStack } from '../navigation/stack'

/** Milliseconds for which the picture stays at least, from when it was first seen. */
const shortestTime = 600

const seenSince = () => performance.getEntriesByType('paint')[0]?.startTime ?? performance.now()

/**
 * Removes the opening picture of the start page once there is a page to see. When scripts or styles have failed to
 * load, its button for another start is no longer hidden, and the picture stays.
 */
export const OpeningPicture = observer(() => {
  const [seen, setSeen] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setSeen(true), seenSince() + shortestTime - performance.now())
    return () => clearTimeout(timer)
  }, [])
  const over = seen && pageStack.path !== '/'
  useLayoutEffect(() => {
    if (over) document.querySelector('#opening-picture > [hidden]')?.parentElement?.remove()
  }, [over])
  return null
})
