/*
 * Puts the kit's popup around a sheet, with the same onClose for the mask, the back key and the
 * pull of a finger. The parent owns visible: the sheet goes when onClose makes the parent turn it
 * off.
 */
import { Popup } from 'antd-mobile'
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { holdBackKey } from '../../platform/backKey'
import styles from './BottomSheet.module.css'
import { followFinger } from './followFinger'

interface BottomSheetProps {
  visible: boolean
  onClose: () => void
  title?: ReactNode
  children: ReactNode
}

/** Slides up over the page; a pull or a flick down, a tap beside it and the back key close it. */
export function BottomSheet({ visible, onClose, ...sheet }: BottomSheetProps) {
  // The back key is held only while the sheet is visible; a new onClose makes the effect release
  // it and take it again.
  useEffect(() => (visible ? holdBackKey(onClose) : undefined), [visible, onClose])
  return (
    <Popup visible={visible} onMaskClick={onClose} destroyOnClose>
      <Sheet onClose={onClose} {...sheet} />
    </Popup>
  )
}

function Sheet({ title, children, onClose }: Omit<BottomSheetProps, 'visible'>) {
  const sheet = useRef<HTMLDivElement>(null)
  const close = useEffectEvent(onClose)
  useEffect(() => followFinger(sheet.current!, () => close()), [])
  return (
    <div className={styles.sheet} ref={sheet}>
      <span className={styles.grip} />
      {title && <h2 className={styles.title}>{title}</h2>}
      <div className={styles.content}>{children}</div>
    </div>
  )
}
