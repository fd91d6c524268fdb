import { Popup } from 'antd-mobile'
import { type ReactNode, useEffect } from 'react'
import { holdBackKey } from '../../platform/backKey'
import styles from './BottomSheet.module.css'

interface BottomSheetProps {
  visible: boolean
  onClose: () => void
  title?: ReactNode
  children: ReactNode
}

/** Slides up over the page; a tap beside it, a pull down and the back key close it. */
export function BottomSheet({ visible, onClose, title, children }: BottomSheetProps) {
  useEffect(() => (visible ? holdBackKey(onClose) : undefined), [visible, onClose])
  return (
    <Popup visible={visible} onMaskClick={onClose} onClose={onClose} closeOnSwipe destroyOnClose>
      <div className={styles.sheet}>
        <span className={styles.grip} />
        {title && <h2 className={styles.title}>{title}</h2>}
        <div className={styles.content}>{children}</div>
      </div>
    </Popup>
  )
}
