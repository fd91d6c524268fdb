/*
 * Shows the sheet for the marker that the overlay has open, with its text, photos, position and
 * actions. The overlay owns the state: the sheet appears when an opened marker exists and reports
 * its closing back there. Every action closes the sheet first and then runs on the marker that was
 * shown. Hiding has one step more, as a chosen marker would otherwise stay on the map.
 */
import { EyeOff, Navigation, SquarePen, Trash2 } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import {
  PlaceActions,
  PlaceChips,
  PlaceHead,
  PlaceSheet,
  PositionValues,
  SystemChip,
  WayThere,
} from '../../common/controls/placeSheet'
import { currentLocation } from '../../location/currentLocation'
import type { MapRenderer } from '../../map/MapRenderer'
import { MapSheet } from '../../map/MapSheet'
import { Thumbnails } from '../../media/Thumbnails'
import { haversineMeters } from '../../shared/distance'
import { PlaceDangers } from '../../weather/PlaceDangers'
import type { MapObject } from '../mapObject'
import type { MarkerOverlay } from './MarkerOverlay'
import { MarkerPinView } from './MarkerPinView'
import styles from './MarkerSheet.module.css'
import { deleteMarkerConfirmed, editMarker, hideMarkerConfirmed, navigateToMarker } from './markerActions'
import { markerAddress } from './markerAddress'
import { positionOf } from './markerFeature'
import { markerStyleFromJson } from './markerStyle'

/** What the user has written about a tapped marker, and what to do with it. */
export const MarkerSheet = observer(
  ({ map, overlay: markers }: { map: MapRenderer; overlay: MarkerOverlay }) => (
    <MapSheet map={map} place={markers.opened && positionOf(markers.opened)} onClose={markers.close}>
      {markers.opened && <Content marker={markers.opened} markers={markers} />}
    </MapSheet>
  ),
)

const Content = observer(({ marker, markers }: { marker: MapObject; markers: MarkerOverlay }) => {
  const position = positionOf(marker)
  // May be missing while the user's position is not known; the distance is then left out of the
  // calculation and the missing value is passed on to be displayed.
  const user = currentLocation.exactPosition
  // Closing clears the overlay's opened marker, so the action works on the one captured by this
  // render. The result is not waited for, and dialogs that the action opens do not have the sheet
  // beneath them.
  const afterClosing = (run: (marker: MapObject) => unknown) => () => {
    markers.close()
    void run(marker)
  }
  /** Also one that was hidden, and that is shown only because it is chosen. */
  const hide = async (shown: MapObject) => {
    // The marker is let go only after it really has been hidden. If the user declines or storing
    // fails, the answer is false and it stays chosen, still drawn large on the map.
    if (await hideMarkerConfirmed(shown)) markers.letGo(shown)
  }
  // The title is trimmed before the test, so one made only of spaces gets the placeholder as well.
  // The description and the address are simply replaced or left out when they are missing.
  return (
    <PlaceSheet>
      <PlaceHead
        picture={<MarkerPinView style={markerStyleFromJson(marker.style)} />}
        title={marker.title.trim() || '未命名标记'}
        subtitle={markerAddress(marker) ?? '位置点'}
      />
      <Thumbnails photos={marker.attachments} missing="联网后显示" />
      {marker.description && <p className={styles.description}>{marker.description}</p>}
      <PlaceChips>
        <SystemChip />
      </PlaceChips>
      <PositionValues
        position={position}
        others={{ 距离当前位置: <WayThere metres={user && haversineMeters(user, position)} /> }}
      />
      <PlaceDangers position={position} />
      <PlaceActions
        actions={[
          { title: '导航', icon: Navigation, run: afterClosing(navigateToMarker) },
          { title: '编辑', icon: SquarePen, run: afterClosing(editMarker) },
          { title: '隐藏', icon: EyeOff, run: afterClosing(hide) },
          { title: '删除', icon: Trash2, run: afterClosing(deleteMarkerConfirmed), look: 'danger' },
        ]}
      />
    </PlaceSheet>
  )
})
