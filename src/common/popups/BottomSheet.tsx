import { Popup, type PopupProps } from 'antd-mobile'
import { type ReactNode, useContext, useEffect, useEffectEvent, useRef } from 'react'
import { PageScreenContext, usePageLife } from '../PageLife'
import styles from './BottomSheet.module.css'
import { enter } from './enter'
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
export function BottomSheet({ visible, onClose, ...sheet }: BottomSheetProps) {
  const life = usePageLife()
  const screen = useContext(PageScreenContext)
  useEffect(() => {
    if (!visible) return
    return life.leaveBy(onClose)
  }, [visible, onClose, life])
  return (
    <SheetFrame
      visible={visible}
      onClose={onClose}
      destroyOnClose
      getContainer={() => screen.current ?? document.body}
      {...sheet}
    />
  )
}

type SheetFrameProps = BottomSheetProps & Pick<PopupProps, 'destroyOnClose' | 'getContainer' | 'afterClose'>

/** It takes taps as soon as it can be seen. A tap beside it closes it once it rests: until then it may be meant for the sheet. */
export function SheetFrame({
  visible,
  onClose,
  clear = false,
  title,
  children,
  onOpen,
  afterClose,
  ...popup
}: SheetFrameProps) {
  const rests = useRef(false)
  const look = [clear && styles.raised, visible && styles.open].filter(Boolean).join(' ')
  return (
    <Popup
      visible={visible}
      onMaskClick={() => visible && rests.current && onClose()}
      afterShow={() => {
        rests.current = true
      }}
      afterClose={() => {
        rests.current = false
        afterClose?.()
      }}
      maskClassName={clear ? styles.clear : undefined}
      bodyClassName={look}
      {...popup}
    >
      <Sheet visible={visible} onClose={onClose} title={title} onOpen={onOpen}>
        {children}
      </Sheet>
    </Popup>
  )
}

function Sheet({ visible, title, children, onClose, onOpen }: Omit<BottomSheetProps, 'clear'>) {
  const sheet = useRef<HTMLDivElement>(null)
  const close = useEffectEvent(onClose)
  const opened = useEffectEvent(() => onOpen?.(sheet.current!.offsetHeight))
  useEffect(() => {
    opened()
    return followFinger(sheet.current!, () => close())
  }, [])
  useEffect(() => (visible ? enter(sheet.current!) : undefined), [visible])
  return (
    <div className={styles.sheet} ref={sheet} role="dialog" aria-modal>
      <button type="button" aria-label="关闭" className={styles.grip} onClick={onClose} />
      {title && <h2 className={styles.title}>{title}</h2>}
      <div className={styles.content}>{children}</div>
    </div>
  )
}
