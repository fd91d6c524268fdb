import { convertCoordinates, type Position, type Wgs84 } from '../../../src/common/coordinates'
import { type District, nearest, nearestDistrict } from './districts'
import { landmarks } from './landmarks'

interface Named {
  name: string
  position: Wgs84
}

export interface NearestPlace extends Named {
  metres: number
  district: District
}

/** How people there would name a position: by a landmark, one of `places` or, far from all, the district's seat. */
export function nearestPlace(position: Position, places: readonly Named[]): NearestPlace {
  const at = convertCoordinates(position, 'wgs84')
  const district = nearestDistrict(at)
  const { item, metres } = nearest<Named>([...landmarks, ...places, district], at)!
  return { name: item.name, position: item.position, metres, district }
}

/** "厦门市思明区白城沙滩附近" */
export function addressOf(position: Wgs84): string {
  const { city, name } = nearestDistrict(position)
  const landmark = nearest(landmarks, position)!.item
  return `${city}${name}${landmark.name}附近`
}
