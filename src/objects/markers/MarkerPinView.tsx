import { markerPicture, markerPictureName } from './markerPicture'
import type { MarkerStyle } from './markerStyle'

/** A marker's pin beside a text, as it looks on the map. */
export const MarkerPinView = ({ style, className }: { style: MarkerStyle; className?: string }) => (
  <img
    className={className}
    style={{ transform: `scale(${scaleInText(style)})` }}
    src={markerPicture(markerPictureName(style))}
    alt={style.kind.name}
  />
)

/** Large pins grow less than on the map, so that they fit beside the text. */
const scaleInText = ({ scale }: MarkerStyle) => (scale > 1 ? Math.min(1.4, (1 + scale) / 2) : scale)
