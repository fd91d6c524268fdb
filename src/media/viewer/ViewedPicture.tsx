/*
 * Loads one picture, shows its progress, and offers a new try by tap when it fails. The outer
 * component only counts tries; the inner one does a single try from loading to shown or failed.
 * Its effect starts the load, the result becomes an address, and the `img` then decides whether
 * the try has succeeded.
 */
import { ImageOff } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { type Picture, usePictureAddress } from '../picture'
import { Zoomable } from './PicturePager'
import styles from './ViewedPicture.module.css'

interface Props {
  load: (signal: AbortSignal, onPart: (part: number) => void) => Promise<Picture>
}

/** A whole picture on black, how far it has come, or that it cannot be shown. */
export function ViewedPicture({ load }: Props) {
  // Serves as the key: going from 0 to 1 unmounts the failed try and mounts one with fresh state,
  // so nothing has to be reset by hand.
  const [attempt, setAttempt] = useState(0)
  return <Attempt key={attempt} load={load} retry={() => setAttempt(attempt + 1)} />
}

function Attempt({ load, retry }: Props & { retry: () => void }) {
  const [loaded, setLoaded] = useState<Picture>()
  const [part, setPart] = useState<number>()
  // Becomes 'shown' only when the `img` has loaded, so the ring stays while a downloaded picture
  // is still being read.
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading')
  const begin = useEffectEvent((signal: AbortSignal) => load(signal, setPart))
  useEffect(() => {
    // Leaving aborts the download, and the checks on the signal keep a late result or the abort's
    // own rejection from setting state.
    const leaving = new AbortController()
    begin(leaving.signal).then(
      picture => leaving.signal.aborted || setLoaded(picture),
      () => leaving.signal.aborted || setState('failed'),
    )
    return () => leaving.abort()
  }, [])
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
            decoding="async"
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

/**
 * The circle's circumference, about 100.5 for radius 16. A part of 0.5 draws a dash of about 50.3;
 * an unknown part draws a quarter, about 25.1.
 */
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
