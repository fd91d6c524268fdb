/*
 * Shows the place and time of the catch, with a still map once there is a place. A tap on the map
 * or on the row starts the same choosePlace of the form model, and the result comes back through
 * the draft.
 */
import { ChevronRight, MapPin } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../../common/controls/cards'
import { formatDay } from '../../common/days'
import { coordinatesText } from '../../location/placeNames'
import { EmbeddedMapView } from '../../map/EmbeddedMapView'
import type { CatchFormModel } from './CatchFormModel'
import styles from './PlaceCard.module.css'

/** Where and when; a tap chooses another place. */
export const PlaceCard = observer(({ model }: { model: CatchFormModel }) => {
  const { place, showLocation, fishTime } = model.draft
  // The coordinates are the key of the map, so another place mounts a new map instead of updating
  // the old one. The row names the address if there is one, else the coordinates, else asks for a
  // place. Whether the place is public is told only when there is one.
  return (
    <SoftCard className={styles.card}>
      {place && (
        <div className={styles.map}>
          <EmbeddedMapView
            key={coordinatesText(place.position)}
            kind="vector"
            center={place.position}
            zoom={16}
            markers={[{ id: 'selected-location', position: place.position }]}
            still
            onTap={model.choosePlace}
          />
        </div>
      )}
      <button type="button" className={styles.place} onClick={model.choosePlace}>
        <MapPin />
        <span className={styles.names}>
          <b>{place ? (model.address ?? coordinatesText(place.position)) : '请选择位置'}</b>
          {fishTime !== undefined && <small>{formatDay(new Date(fishTime), 'yyyy-MM-dd HH:mm')}</small>}
        </span>
        {place && (showLocation ? '位置公开' : '位置隐藏')}
        <ChevronRight />
      </button>
    </SoftCard>
  )
})
