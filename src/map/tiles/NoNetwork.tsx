import { WifiOff } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import styles from './NoNetwork.module.css'
import { tileNetwork } from './tileNetwork'

/** Says why a map is coarse or has gaps. */
export const NoNetwork = observer(() =>
  tileNetwork.down ? (
    <span role="status" className={styles.notice}>
      <WifiOff />
      无网络
    </span>
  ) : null,
)
