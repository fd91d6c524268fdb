import { type ReactNode, useEffect, useState } from 'react'
import { onNetworkReturn } from '../../net/networkReturn'
import { thumbnailUrl200 } from '../imageUrl'
import styles from './Avatar.module.css'

interface AvatarProps {
  /** As the server gives it; may be empty. */
  url?: string
  /** Stands in for a picture that is missing or broken. */
  fallback?: ReactNode
  className?: string
}

export function Avatar({ url, fallback = '钓', className = '' }: AvatarProps) {
  return (
    <span className={`${styles.avatar} ${className}`}>
      {url ? <Picture key={url} url={url} fallback={fallback} /> : fallback}
    </span>
  )
}

const shortestPause = 5000

/** A picture that did not come is asked for again, ever more rarely, and at once when the network returns. */
function Picture({ url, fallback }: { url: string; fallback: ReactNode }) {
  const [tries, setTries] = useState(1)
  const [broken, setBroken] = useState(false)
  useEffect(() => {
    if (!broken) return
    const again = () => {
      setTries(tries + 1)
      setBroken(false)
    }
    const timer = setTimeout(again, shortestPause * 3 ** tries)
    const stopListening = onNetworkReturn(again)
    return () => {
      clearTimeout(timer)
      stopListening()
    }
  }, [broken, tries])
  if (broken) return fallback
  return <img src={thumbnailUrl200(url)} alt="" draggable={false} onError={() => setBroken(true)} />
}
