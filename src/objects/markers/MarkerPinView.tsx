import { markerPicture, markerPictureName } from './markerPicture'
import type { MarkerStyle } from './markerStyle'

/** A marker's pin beside a text, as it looks on the map. */
export const MarkerPinView = ({ style, className }: { style: MarkerStyle; className?: string }) => (
  <img className={className} src={markerPicture(markerPictureName(style))} alt={style.category.name} />
)
