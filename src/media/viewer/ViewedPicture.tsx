import { ImageOff } from 'lucide-react'
import { useEffect, useState } from 'react'
import { isOnPhone, type Picture, usePictureAddress } from '../picture'
import { downloadPicture } from './downloadPicture'
import { Zoomable } from './PicturePager'
import styles from './ViewedPicture.module.css'

/** A whole picture on black, how far it has come, or that it cannot be shown. */
export function ViewedPicture({ picture }: { picture: Picture }) {
  const [attempt, setAttempt] = useState(0)
  return <Attempt key={attempt} picture={picture} retry={() => setAttempt(attempt + 1)} />
}

function Attempt({ picture, retry }: { picture: Picture; retry: () => void }) {
  const [loaded, setLoaded] = useState<Picture | undefined>(isOnPhone(picture) ? picture : undefined)
  const [part, setPart] = useState<number>()
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading')
  useEffect(() => {
    if (isOnPhone(picture)) return
    const leaving = new AbortController()
    downloadPicture(picture as string, leaving.signal, setPart).then(
      answer => leaving.signal.aborted || setLoaded(answer),
      () => leaving.signal.aborted || setState('failed'),
    )
    return () => leaving.abort()
  }, [picture])
  const address = usePictureAddress(loaded ?? '')

  if (state === 'failed' || (loaded !== undefined && address === ''))
    return (
      <button type="button" className={styles.view} onClick={retry}>
        <ImageOff className={styles.broken} strokeWidth={1.4} />
        图片加载失败
        <small>点击重试</small>
      </button>
    )
  return (
    <>
      {address && (
        <Zoomable>
          <img
            src={address}
            alt=""
            draggable={false}
            onLoad={() => setState('shown')}
            onError={() => setState('failed')}
          />
        </Zoomable>
      )}
      {state === 'loading' && <PictureProgress part={part} />}
    </>
  )
}

const ring = 2 * Math.PI * 16

/** A ring that fills, or turns while nobody knows how much there is. */
export const PictureProgress = ({ part }: { part?: number }) => (
  <div className={styles.view} role="status">
    <svg className={`${styles.ring} ${part === undefined ? styles.turning : ''}`} viewBox="0 0 36 36">
      <circle cx="18" cy="18" r="16" strokeDasharray={`${ring * (part ?? 0.25)} ${ring}`} />
    </svg>
    加载中...
  </div>
)
