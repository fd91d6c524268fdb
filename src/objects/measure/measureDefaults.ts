import { anyRecord } from '../../base/readers'
import { preference } from '../../store/preferences'
import type { MeasureKind } from './measureMath'
import { type MeasureStyle, measureStyleOf } from './measureRecord'

/** The last style of each kind. */
const kept = preference('mapMeasureEditorDefaults', anyRecord, {})

/** A new measurement looks like the last one that was saved. */
export const usualStyle = (kind: MeasureKind): MeasureStyle =>
  measureStyleOf(kind, anyRecord(kept.get()[kind]) ?? {})

export const rememberStyle = (kind: MeasureKind, style: MeasureStyle) =>
  kept.set({ ...kept.get(), [kind]: style })
