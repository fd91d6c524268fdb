import { wgs84 } from '../../src/base/coordinates'
import { haversineMeters } from '../../src/shared/distance'

/** Metres from a spot's first catch within which others belong to it. */
const reach = 100

/** Degrees of latitude that are surely more: so high are the cells, and at least as wide in metres. */
const cellHeight = 0.001

export interface PlacedCatch {
  id: number
  lat: number
  lng: number
  /** Of the spot, bridge or fishing ground at which it was made. */
  placeId?: number
}

/**
 * Catches, the first published first, by their spots. Only the first one of a spot draws others to it: joined from
 * neighbour to neighbour, a whole quay would be one spot.
 */
export function bySpot<T extends PlacedCatch>(catches: readonly T[]): T[][] {
  const spots: T[][] = []
  /** The numbers of spots by where and at which place their first catch was made. */
  const inCell = new Map<number, number[]>()
  const atPlace = new Map<number, number>()
  for (const caught of catches) {
    const { placeId } = caught
    const near = cellsAround(caught).flatMap(cell => inCell.get(cell) ?? [])
    const found = near.filter(number => isNear(spots[number]![0]!, caught))
    const known = Math.min(...found, atPlace.get(placeId ?? Number.NaN) ?? Number.POSITIVE_INFINITY)
    if (known < spots.length) {
      spots[known]!.push(caught)
      continue
    }
    const cell = cellAt(rowOf(caught), caught)
    inCell.set(cell, [...(inCell.get(cell) ?? []), spots.length])
    if (placeId !== undefined) atPlace.set(placeId, spots.length)
    spots.push([caught])
  }
  return spots
}

const isNear = (first: PlacedCatch, caught: PlacedCatch) =>
  haversineMeters(positionOf(first), positionOf(caught)) <= reach

const positionOf = ({ lat, lng }: PlacedCatch) => wgs84(lat, lng)

const rowOf = ({ lat }: PlacedCatch) => Math.floor(lat / cellHeight)

/** Towards the poles fewer cells go round the earth. */
const cellsInRow = (row: number) =>
  Math.max(1, Math.floor((360 / cellHeight) * Math.cos((row * cellHeight * Math.PI) / 180)))

/** The number of the cell that lies so many to the east of a position. */
function cellAt(row: number, { lng }: PlacedCatch, east = 0): number {
  const count = cellsInRow(row)
  const column = Math.floor(((lng + 180) / 360) * count) + east
  return row * 1e6 + ((column + count) % count)
}

/** Those in which the first catch of its spot may lie. */
const cellsAround = (caught: PlacedCatch): number[] =>
  [-1, 0, 1].flatMap(north => [-1, 0, 1].map(east => cellAt(rowOf(caught) + north, caught, east)))
