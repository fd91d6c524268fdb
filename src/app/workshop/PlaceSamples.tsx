/*
 * Opens the plain page of places for four invented places, each of another kind, from one trigger
 * each.
 */
import { gcj02 } from '../../base/coordinates'
import { placeKind } from '../../shared/placeKind'
import { openPlainPlacePage } from '../../waters/openPlace'
import type { MapPlace } from '../../waters/place'
import { Sample, Trigger } from './Sample'

/**
 * Spread into each place, so all four share position and source and differ only in kind, id and
 * name.
 */
const here = { position: gcj02(24.45, 118.07), source: 'workshop' }
/**
 * The ids are the keys of the triggers and must differ.
 */
const places: MapPlace[] = [
  { ...here, placeType: placeKind.bridge, id: '10005', name: '桥梁' },
  { ...here, placeType: placeKind.tideStation, id: '15010', name: '潮汐观测站' },
  { ...here, placeType: placeKind.shop, id: '17001', name: '渔具店' },
  { ...here, placeType: placeKind.marker, id: '1', name: '标记' },
]

/** The general page of places, also with kinds that mostly open on pages of their own. */
export const PlaceSamples = () => (
  <Sample name="PlainPlacePage">
    {places.map(place => (
      <Trigger key={place.id} label={place.name} run={() => openPlainPlacePage(place)} />
    ))}
  </Sample>
)
