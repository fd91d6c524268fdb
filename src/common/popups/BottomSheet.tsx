import { Popup } from 'antd-mobile'
import { type ReactNode, useContext, useEffect, useEffectEvent, useRef } from 'react'
import { PageScreenContext, usePageLife } from '../PageLife'
import styles from './BottomSheet.module.css'
import { followFinger } from './followFinger'

interface BottomSheetProps {
  visible: boolean
  onClose: () => void
  title?: ReactNode
  children: ReactNode
  /** No dark layer covers the page behind it. */
  clear?: boolean
  /** Called with the height of the sheet in pixels. */
  onOpen?: (height: number) => void
}

/**
 * Slides up over the page; a pull or a flick down, a tap beside it and the back key close it. It belongs to its
 * page: a login page that opens by itself covers it and gets the back key, and it is still open afterwards.
 */
export function BottomSheet({ visible, onClose, clear = false, ...sheet }: BottomSheetProps) {
  const life = usePageLife()
  const screen = useContext(PageScreenContext)
  useEffect(() => {
    if (!visible) return
    return life.leaveBy(onClose)
  }, [visible, onClose, life])
  return (
    <Popup
      visible={visible}
      onMaskClick={onClose}
      maskClassName={clear ? styles.clear : undefined}
      bodyClassName={clear ? styles.raised : undefined}
      destroyOnClose
      getContainer={() => screen.current ?? document.body}
    >
      <SheetFrame onClose={onClose} {...sheet} />
    </Popup>
  )
}

export function SheetFrame({
  title,
  children,
  onClose,
  onOpen,
}: Omit<BottomSheetProps, 'visible' | 'clear'>) {
  const sheet = useRef<HTMLDivElement>(null)
  const close = useEffectEvent(onClose)
  const opened = useEffectEvent(() => onOpen?.(sheet.current!.offsetHeight))
  useEffect(() => {
    opened()
    return followFinger(sheet.current!, () => close())
  }, [])
  return (
    <div className={styles.sheet} ref={sheet}>
      <span className={styles.grip} />
      {title && <h2 className={styles.title}>{title}</h2>}
      <div className={styles.content}>{children}</div>
    </div>
  )
}
