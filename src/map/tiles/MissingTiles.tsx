import { ImageOff, WifiOff } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { MapRenderer } from '../MapRenderer'
import styles from './MissingTiles.module.css'
import { tileNetwork } from './tileNetwork'

/** Says why a map is coarse or has gaps. */
export const MissingTiles = observer(({ map }: { map: MapRenderer }) => {
  if (!tileNetwork.down && !map.unsupplied) return null
  return (
    <span role="status" className={styles.notice}>
      {tileNetwork.down ? <WifiOff /> : <ImageOff />}
      {tileNetwork.down ? '无网络' : '图源未提供此处地图'}
    </span>
  )
})
