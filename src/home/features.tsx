import type { ComponentType } from 'react'
import type { MapRenderer } from '../map/MapRenderer'
import type { HomeMap, MapOverlay } from '../map/mapOverlay'
import { MarkerOverlay } from '../objects/markers/MarkerOverlay'
import { MarkerSheet } from '../objects/markers/MarkerSheet'
import { MeasureController } from '../objects/measure/MeasureController'
import { MeasureOverlay } from '../objects/measure/MeasureOverlay'
import { MeasurePanel } from '../objects/measure/MeasurePanel'
import { MeasureSheet } from '../objects/measure/MeasureSheet'
import { UnsavedForms } from '../objects/unsaved/UnsavedForms'
import { LiveTrack } from '../tracks/live/LiveTrack'
import { RecordingPanel } from '../tracks/recording/RecordingPanel'
import { BanZoneOverlay } from '../waters/banZones/BanZoneOverlay'
import { BanZoneSheet } from '../waters/banZones/BanZoneSheet'
import { PointsOverlay } from '../waters/onMap/PointsOverlay'
import { WaterOverlay } from '../waters/onMap/WaterOverlay'
import { HistoryImagery } from './history/HistoryImagery'
import { HistoryTimeline } from './history/HistoryTimeline'
import type { LongPress } from './LongPress'
import { PointInfoSheet } from './PointInfoSheet'

interface SheetProps<O> {
  map: MapRenderer
  overlay: O
}

interface MapFeature {
  Overlay: new (home: HomeMap) => MapOverlay
  /** Stands over the map: the sheet of a tapped thing, the panel of a tool. */
  Sheet?: ComponentType<SheetProps<MapOverlay>>
}

const feature = <O extends MapOverlay>(
  Overlay: new (home: HomeMap) => O,
  Sheet?: ComponentType<SheetProps<O>>,
): MapFeature => ({ Overlay, Sheet: Sheet as MapFeature['Sheet'] })

/**
 * Everything on the home map besides the user's own position. What is drawn above what does not follow from this order
 * but from the groups of the layers. When two want the whole map for themselves, the first gets it.
 */
const features = [
  feature(WaterOverlay),
  feature(BanZoneOverlay, BanZoneSheet),
  feature(PointsOverlay),
  feature(MarkerOverlay, MarkerSheet),
  feature(MeasureOverlay, MeasureSheet),
  feature(MeasureController, MeasurePanel),
  feature(LiveTrack, RecordingPanel),
  feature(HistoryImagery, HistoryTimeline),
]

export const openOverlays = (home: HomeMap): MapOverlay[] => features.map(({ Overlay }) => new Overlay(home))

interface Props {
  map: MapRenderer
  overlays: readonly MapOverlay[]
  press: LongPress
}

export const FeatureSheets = ({ map, overlays, press }: Props) => (
  <>
    <PointInfoSheet map={map} press={press} />
    <UnsavedForms />
    {features.map(
      ({ Sheet }, index) => Sheet && <Sheet key={Sheet.name} map={map} overlay={overlays[index]!} />,
    )}
  </>
)
