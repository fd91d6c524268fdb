import { distanceToSegment, surrounds } from '../../shared/lines'

type Point = readonly [x: number, y: number]
type Step = readonly [from: Point, to: Point]

interface View {
  west: number
  south: number
  east: number
  north: number
}

/** Steps from the middle of the first look to its sides; closer looks follow round the best place. */
const steps = 9
const closerLooks = [3, 9, 27]

/**
 * Where a water that lies between these shores, islands included, has most room in a view: the place that is farthest
 * from all shores and from the view's border. Without room there is nothing of it in view.
 */
export function roomiestPlace(shores: Point[][], view: View): { at: Point; room: number } {
  const { west, south, east, north } = within(view, shores.flat())
  // What a look from the view to the east can meet; and of that, what lies in the view itself.
  const met = shores.flatMap(shore =>
    shore.slice(1).flatMap((to, i): Step[] => (mayMeet(view, shore[i]!, to) ? [[shore[i]!, to]] : [])),
  )
  const seen = met.filter(([[from], [to]]) => Math.min(from, to) < view.east)
  const roomAt = (place: Point) => {
    const [x, y] = place
    const toBorder = Math.min(x - view.west, view.east - x, y - view.south, view.north - y)
    if (toBorder <= 0 || met.filter(step => surrounds(step, place)).length % 2 === 0) return 0
    return seen.reduce((least, [from, to]) => Math.min(least, distanceToSegment(place, from, to)), toBorder)
  }
  const middle: Point = [(west + east) / 2, (south + north) / 2]
  /** Along a river, which has the same room everywhere, the middle is best. */
  const look = (at: Point) => {
    const room = roomAt(at)
    return { at, room, worth: room - Math.hypot(at[0] - middle[0], at[1] - middle[1]) / 50 }
  }
  let best = look(middle)
  const lookAround = ([x, y]: Point, part: number, steps: number) => {
    const [right, up] = [(east - west) / (2 * part), (north - south) / (2 * part)]
    for (let i = -steps; i <= steps; i++) {
      for (let j = -steps; j <= steps; j++) {
        const found = look([x + i * right, y + j * up])
        if (found.room > 0 && (best.room === 0 || found.worth > best.worth)) best = found
      }
    }
  }
  lookAround(middle, steps, steps)
  if (best.room > 0) for (const closer of closerLooks) lookAround(best.at, closer * steps, 2)
  return best
}

/** The part of the view that these points reach. */
const within = (view: View, points: Point[]) =>
  points.reduce(
    ({ west, south, east, north }, [x, y]) => ({
      west: Math.min(west, Math.max(x, view.west)),
      south: Math.min(south, Math.max(y, view.south)),
      east: Math.max(east, Math.min(x, view.east)),
      north: Math.max(north, Math.min(y, view.north)),
    }),
    { west: view.east, south: view.north, east: view.west, north: view.south },
  )

const mayMeet = ({ west, south, north }: View, [ax, ay]: Point, [bx, by]: Point) =>
  Math.max(ax, bx) > west && Math.max(ay, by) > south && Math.min(ay, by) < north
