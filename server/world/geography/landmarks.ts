/*
 * Splits one GeoJSON collection by geometry as the module loads: points become landmarks, lines
 * become roads. Two further tables add their places to the landmarks, with islands all given the
 * kind "island". Both lists are built once, and importers share them.
 */
import type { FeatureCollection, LineString, Point } from 'geojson'
import { type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { readGeography } from './geographyFiles'
import { islands } from './islands'
import { smallLandmarks } from './smallLandmarks'

interface Landmark {
  name: string
  /** "city", "district", "town", "island", "bay", "harbour", "beach", "hill", "park" and their like. */
  kind: string
  position: Wgs84
}

interface Road {
  name: string
  kind: 'road' | 'bridge' | 'tunnel' | 'causeway'
  /** 1 is a motorway, 4 a street. */
  rank: number
  /** Longitude and latitude, WGS-84. */
  line: [number, number][]
}

const { features } =
  readGeography<FeatureCollection<Point | LineString, { name: string; kind: string; rank?: number }>>(
    'landmarks',
  )
/**
 * The order counts: reservoirs.ts seeds each outline with its index here, so an entry put in
 * before a reservoir changes that one's shape.
 */
export const landmarks: Landmark[] = [
  ...features.flatMap(({ properties, geometry }) => {
    if (geometry.type !== 'Point') return []
    // GeoJSON has longitude first, `wgs84` takes latitude first.
    const [lng, lat] = geometry.coordinates
    return [{ name: properties.name, kind: properties.kind, position: wgs84(lat!, lng!) }]
  }),
  ...smallLandmarks.map(([kind, name, lng, lat]) => ({ name, kind, position: wgs84(lat, lng) })),
  ...islands.map(([name, lng, lat]) => ({ name, kind: 'island', position: wgs84(lat, lng) })),
]

export const roads: Road[] = features.flatMap(({ properties, geometry }) =>
  geometry.type === 'LineString'
    ? [{ ...properties, rank: properties.rank ?? 4, line: geometry.coordinates } as Road]
    : [],
)
