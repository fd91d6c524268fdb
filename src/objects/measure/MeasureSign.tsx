/*
 * Draws a measurement's icon: the stroke colour is set as text colour, which lucide icons use for
 * their lines, and the fill colour tints only an area.
 */
import { Spline, VectorSquare } from 'lucide-react'
import styles from './MeasureSign.module.css'
import type { MeasureKind } from './measureMath'
import type { MeasureStyle } from './measureRecord'

/** A line or a shape in the measurement's own colours. */
export const MeasureSign = ({
  kind,
  style: { strokeColorHex, fillColorHex },
}: {
  kind: MeasureKind
  style: MeasureStyle
}) => (
  <span className={styles.sign} style={{ color: strokeColorHex }}>
    {kind === 'area' ? <VectorSquare fill={fillColorHex} fillOpacity={0.2} /> : <Spline />}
  </span>
)
