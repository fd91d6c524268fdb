import { MapPin } from 'lucide-react'
import { SoftCard } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { dash } from '../../common/format'
import { openPlacePage } from '../openPlace'
import { distanceFromUser, type MapPlace, neighbourOf } from '../place'
import styles from './NearbySpots.module.css'
import type { NearbySpot } from './spotDetail'

interface Props {
  spots: readonly NearbySpot[]
  /** Whose page it is. */
  place: MapPlace
}

const asNeighbour = { unnamed: '未命名钓点', source: 'spot-nearby' }

export function NearbySpots({ spots, place: near }: Props) {
  const rows = spots.flatMap(({ id, ...spot }) => {
    if (id === undefined) return []
    const place = neighbourOf(near, { id, ...spot }, asNeighbour)
    return [{ ...spot, place, fromUser: distanceFromUser(near, spot) }]
  })
  if (rows.length === 0) return null
  return (
    <SoftCard title="周边钓点">
      {rows.map(({ place, fromUser, distance, score }) => (
        <button type="button" key={place.id} className={styles.row} onClick={() => openPlacePage(place)}>
          <span className={styles.about}>
            <b>{place.name}</b>
            <span>
              <MapPin />
              {fromUser === undefined ? '距此' : '距离'} <Distance metres={fromUser ?? distance} />
            </span>
          </span>
          <ValueWithUnit className={styles.score} value={score?.toFixed(0) ?? dash} unit="分" />
        </button>
      ))}
    </SoftCard>
  )
}
