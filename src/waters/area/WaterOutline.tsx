/*
 * Draws the outline of a water on a still map, under a button that takes the tap for navigation.
 */
import { EmbeddedMapView } from '../../map/EmbeddedMapView'
import styles from './WaterOutline.module.css'
import type { WaterDetail } from './waterDetail'

interface Props {
  detail: WaterDetail
  onTap: () => void
}

/** The water from above: a picture, not a map to move. */
export function WaterOutline({ detail: { geometry, position }, onTap }: Props) {
  if (!geometry || !position) return null
  // Covers LineString and MultiLineString: a river drawn as a line encloses no area to fill.
  const fillOpacity = geometry.type.endsWith('LineString') ? 0 : 0.3
  return (
    <div className={styles.outline}>
      <EmbeddedMapView
        center={position}
        zoom={11}
        polygons={[{ id: 'water', geometry, fillOpacity }]}
        still
      />
      <button type="button" aria-label="导航到水域" onClick={onTap} />
    </div>
  )
}
