import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useState } from 'react'
import { pageStack } from '../navigation/stack'

/** How long the picture stands at least, from when it was first seen. */
const shortestTime = 600

const seenSince = () => performance.getEntriesByType('paint')[0]?.startTime ?? performance.now()

/**
 * Takes away what the start page brought once there is a page to see; meanwhile the map below draws itself. When
 * styles have not come, it stays and offers another start.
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
