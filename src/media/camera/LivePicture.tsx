/*
 * Places the camera's own video element in the page and draws the focus mark over it. The element
 * comes with the LiveCamera and not from React, so an effect puts it into a div that React leaves
 * empty. A tap goes to the model as fractions of that div, and the mark is drawn from the model's
 * focusPoint.
 */
import { observer } from 'mobx-react-lite'
import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useSyncExternalStore } from 'react'
import type { LiveCamera } from '../../platform/camera'
import type { CameraModel } from './CameraModel'
import styles from './LivePicture.module.css'

interface Props {
  camera: CameraModel
  live: LiveCamera
  covering?: boolean
  children?: ReactNode
}

/** All that the camera sees, in its own proportions; a tap focuses there. */
export const LivePicture = observer(({ camera, live, covering, children }: Props) => {
  const host = useRef<HTMLDivElement>(null)
  const proportions = useProportions(live.picture)
  // Depends on `live` alone: another camera's video replaces the former one in the div, and other
  // renders leave the playing element untouched.
  useLayoutEffect(() => {
    host.current?.replaceChildren(live.picture)
    // It rests while it lies outside of the page.
    live.picture.play().catch(() => undefined)
  }, [live])
  // With a box that starts at 50 and is 400 wide, a tap at clientX 150 gives (150 - 50) / 400 =
  // 0.25.
  const focus = ({ clientX, clientY, currentTarget }: MouseEvent) => {
    const { left, top, width, height } = currentTarget.getBoundingClientRect()
    void camera.focusAt((clientX - left) / width, (clientY - top) / height)
  }
  // The key is made of the point, so a tap elsewhere creates a new mark instead of moving the old
  // one.
  const { focusPoint } = camera
  return (
    <div
      className={`${styles.picture} ${covering ? styles.covering : ''}`}
      style={{ '--proportions': proportions } as object}
    >
      <div ref={host} className={styles.video} onClick={focus} />
      {children}
      {focusPoint && (
        <span
          key={`${focusPoint.x} ${focusPoint.y}`}
          className={styles.focus}
          style={{ left: `${focusPoint.x * 100}%`, top: `${focusPoint.y * 100}%` }}
        />
      )}
    </div>
  )
})

/** They change when the phone is turned. */
function useProportions(picture: HTMLVideoElement) {
  // Until the video knows its size, 0 / 0 is NaN and 0.75 stands in; 1080 by 1920 gives 0.5625.
  return useSyncExternalStore(
    changed => {
      picture.addEventListener('resize', changed)
      return () => picture.removeEventListener('resize', changed)
    },
    () => picture.videoWidth / picture.videoHeight || 0.75,
  )
}
