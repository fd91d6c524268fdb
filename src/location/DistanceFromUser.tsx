import { observer } from 'mobx-react-lite'
import type { Position } from '../base/coordinates'
import { PillTag } from '../common/controls/cards'
import { DistanceChip } from '../common/controls/placeSheet'
import { haversineMeters } from '../shared/distance'
import { currentLocation } from './currentLocation'

interface Props {
  position: Position
  /** Nobody has pointed at the place: the map just stood there, perhaps because it never learnt where the user is. */
  isMapMiddle?: boolean
}

/** Among the chips of a place: how far it is, and that it isn't where the user is, as long as he may think so. */
export const DistanceFromUser = observer(({ position, isMapMiddle }: Props) => {
  const user = currentLocation.exactPosition
  if (isMapMiddle && !user) return <PillTag warns>这是地图中心，不是您的位置</PillTag>
  return <DistanceChip metres={user && haversineMeters(user, position)} />
})
