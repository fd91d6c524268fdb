/*
 * Explains an incomplete map in two places: a notice with an icon, and words repeated over the
 * empty ground below the map. Both ask `signOf`, so they give the same reason. As observers they
 * follow the state of the map and the network.
 */
import { HardDrive, Hourglass, ImageOff, WifiOff } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useId } from 'react'
import { network } from '../../net/networkReturn'
import type { MapRenderer } from '../MapRenderer'
import { roomForTiles } from './keptTiles'
import styles from './MissingTiles.module.css'

/** Says why a map is coarse or has gaps, or will have them at sea. */
export const MissingTiles = observer(({ map }: { map: MapRenderer }) => {
  // What is wrong with the view goes first; a lack of storage is mentioned only when there is
  // nothing else to say.
  const sign = signOf(map) ?? (roomForTiles.isLacking && noRoom)
  if (!sign) return null
  const { Icon, text } = sign
  return (
    <span role="status" className={styles.notice}>
      <Icon />
      {text}
    </span>
  )
})

const noNetwork = { Icon: WifiOff, text: '无网络', ground: '此处地图未保存' }
const noAnswer = { Icon: ImageOff, text: '图源连不上', ground: '此处无地图' }
const refusal = { Icon: ImageOff, text: '图源未提供此处地图', ground: '此处无地图' }
const noRoom = { Icon: HardDrive, text: '手机空间不足，地图无法离线保存' }
const onTheWay = { Icon: Hourglass, text: '地图加载中，暂不完整', ground: '地图加载中' }

/**
 * The order matters. A refusal is an answer from the server, so it goes before any word about the
 * network. Without a network there is a notice even if the view is complete but `lacksPlaces`
 * reports something. The source is blamed only when the network is known to be there; while that
 * is unknown, the tiles count as still loading.
 */
function signOf({ lack, content }: MapRenderer) {
  if (lack === 'refused') return refusal
  if (network.isThere === false) return lack || content.lacksPlaces?.() ? noNetwork : undefined
  return lack && (lack === 'unreached' && network.isThere ? noAnswer : onTheWay)
}

/** Lies below the map, and shows wherever that has no tile: nobody shall take it for water. */
export const UnknownGround = observer(({ map }: { map: MapRenderer }) => {
  // An id of its own keeps two maps on one page from using each other's pattern. The hook has to
  // run before the early return, as React needs the same hooks in every render.
  const pattern = useId()
  if (!map.lack) return null
  const words = signOf(map)?.ground
  return (
    <svg className={styles.unknown} aria-hidden>
      <pattern id={pattern} width="220" height="180" patternUnits="userSpaceOnUse">
        <text x="110" y="90">
          {words}
        </text>
      </pattern>
      <rect width="100%" height="100%" fill={`url(#${pattern})`} />
    </svg>
  )
})
