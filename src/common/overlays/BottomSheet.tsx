import { Popup } from 'antd-mobile'
import { type ReactNode, useContext, useEffect } from 'react'
import { PageScreenContext, usePageLife } from '../../navigation/PageLife'
import styles from './BottomSheet.module.css'

interface BottomSheetProps {
  visible: boolean
  onClose: () => void
  title?: ReactNode
  children: ReactNode
}

/** Slides up over the page; a tap beside it, a pull down and the back key close it. */
export function BottomSheet({ visible, onClose, title, children }: BottomSheetProps) {
  const life = usePageLife()
  const screen = useContext(PageScreenContext)
  useEffect(() => {
    if (!visible) return
    return life.onBack(() => {
      onClose()
      return true
    })
  }, [visible, onClose, life])
  return (
    <Popup
      visible={visible}
      onMaskClick={onClose}
      onClose={onClose}
      closeOnSwipe
      destroyOnClose
      getContainer={() => screen.current ?? document.body}
    >
      <div className={styles.sheet}>
        <span className={styles.grip} />
        {title && <h2 className={styles.title}>{title}</h2>}
        <div className={styles.content}>{children}</div>
      </div>
    </Popup>
  )
}
