import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { SplashView } from '../common/art/SplashView'
import { pageStack } from '../navigation/stack'
import styles from './OpeningPicture.module.css'

/** How long the picture stands at least. */
const shortestTime = 600

/** Lies over the app until there is a page to see; meanwhile the map below draws itself. */
export const OpeningPicture = observer(() => {
  const [seen, setSeen] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setSeen(true), shortestTime)
    return () => clearTimeout(timer)
  }, [])
  if (seen && pageStack.path !== '/') return null
  return (
    <div className={styles.picture}>
      <SplashView />
    </div>
  )
})
