/*
 * Lists the spots near this one, in the order that `nearestToUser` gives, each with its distance
 * and score; a tap opens its page. `neighbourOf` builds the place to open from the spot and the
 * place whose page this is.
 */
import { MapPin } from 'lucide-react'
import { SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { dash } from '../../common/format'
import { NeighbourDistance } from '../NeighbourDistance'
import { openPlacePage } from '../openPlace'
import { type MapPlace, nearestToUser, neighbourOf } from '../place'
import styles from './NearbySpots.module.css'
import type { NearbySpot } from './spotDetail'

interface Props {
  spots: readonly NearbySpot[]
  /** Whose page it is. */
  place: MapPlace
}

/**
 * The name for a spot that has none, and the source that its place carries.
 */
const asNeighbour = { unnamed: '未命名钓点', source: 'spot-nearby' }

export function NearbySpots({ spots, place: near }: Props) {
  // A spot without an id has no page to open, and no key for its row, so it is dropped.
  const rows = nearestToUser(near, spots).flatMap(({ id, ...spot }) =>
    id === undefined ? [] : [{ ...spot, place: neighbourOf(near, { id, ...spot }, asNeighbour) }],
  )
  // Looks at the rows, not at `spots`: if none has an id, the card must not stand there empty.
  if (rows.length === 0) return null
  return (
    <SoftCard title="周边钓点">
      {rows.map(({ place, fromUser, distance, score }) => (
        <button type="button" key={place.id} className={styles.row} onClick={() => openPlacePage(place)}>
          <span className={styles.about}>
            <b>{place.name}</b>
            <span>
              <MapPin />
              <NeighbourDistance fromUser={fromUser} distance={distance} />
            </span>
          </span>
          <ValueWithUnit className={styles.score} value={score?.toFixed(0) ?? dash} unit="分" />
        </button>
      ))}
    </SoftCard>
  )
}
