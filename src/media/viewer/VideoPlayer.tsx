/*
 * Loads a video file once and plays it with a button and a slider of its own. The outer component
 * holds the loading and its failure, and mounts the inner one when the file is there. From then on
 * the video element leads: the controls only command it, and its events write the state that the
 * controls show. An error of the element ends in the same message as a failed load.
 */
import { Pause, Play, VideoOff } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { usePictureAddress } from '../picture'
import styles from './VideoPlayer.module.css'
import { PictureProgress } from './ViewedPicture'
import viewed from './ViewedPicture.module.css'
import { videoTime } from './videoTime'

interface Props {
  load: () => Promise<Blob>
  /** Only the video in view plays, and begins by itself. */
  playing: boolean
  /** Shows the video alone. */
  bare: boolean
}

export function VideoPlayer({ load, playing, bare }: Props) {
  const [file, setFile] = useState<Blob>()
  const [failed, setFailed] = useState(false)
  // Lets the effect below run once per mount although callers may pass a new `load` on each
  // render.
  const begin = useEffectEvent(load)
  useEffect(() => {
    // `load` takes no signal and cannot be stopped, so a result that comes after unmounting is
    // dropped here.
    let current = true
    begin().then(
      loaded => current && setFile(loaded),
      () => current && setFailed(true),
    )
    return () => {
      current = false
    }
  }, [])
  if (failed)
    return (
      <div className={viewed.view}>
        <VideoOff className={viewed.broken} strokeWidth={1.4} />
        视频加载失败
      </div>
    )
  return file ? (
    <Player file={file} playing={playing} bare={bare} onFailed={() => setFailed(true)} />
  ) : (
    <PictureProgress />
  )
}

interface PlayerProps extends Omit<Props, 'load'> {
  file: Blob
  onFailed: () => void
}

function Player({ file, playing, bare, onFailed }: PlayerProps) {
  const address = usePictureAddress(file)
  const video = useRef<HTMLVideoElement>(null)
  const [ready, setReady] = useState(false)
  // Follows the element's own events and not the button, so it stays true when the browser refuses
  // to begin by itself.
  const [paused, setPaused] = useState(true)
  const [at, setAt] = useState(0)
  // Runs again when the first frame is there or the view changes, so a video that goes out of view
  // stops.
  useEffect(() => {
    if (!ready) return
    // A browser may want a tap first; the button then waits for it.
    if (playing) video.current?.play().catch(() => undefined)
    else video.current?.pause()
  }, [ready, playing])
  // The duration is NaN before the metadata is read and may be infinite; the slider then ends at
  // the present position.
  const length = video.current?.duration ?? 0
  const whole = Number.isFinite(length) ? length : at
  return (
    <div className={styles.player}>
      <video
        ref={video}
        src={address}
        playsInline
        onLoadedData={() => setReady(true)}
        onError={address ? onFailed : undefined}
        onPlay={() => setPaused(false)}
        onPause={() => setPaused(true)}
        onTimeUpdate={event => setAt(event.currentTarget.currentTime)}
      />
      {!ready && <PictureProgress />}
      {ready && !bare && (
        <>
          <button
            type="button"
            className={styles.toggle}
            aria-label={paused ? '播放' : '暂停'}
            onClick={() => {
              if (paused) void video.current?.play()
              else video.current?.pause()
            }}
          >
            {paused ? <Play fill="currentColor" /> : <Pause fill="currentColor" />}
          </button>
          <label className={`${styles.bar} swiper-no-swiping`}>
            {videoTime(at)}
            <input
              type="range"
              aria-label="播放位置"
              max={whole}
              step="any"
              value={at}
              onChange={event => {
                // Only the element is moved; `at` follows with its next time update.
                if (video.current) video.current.currentTime = Number(event.target.value)
              }}
            />
            {videoTime(whole)}
          </label>
        </>
      )}
    </div>
  )
}
